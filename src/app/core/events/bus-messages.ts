import type { UserAccount } from '../records/account';
import type { AlertKind } from './event-emit.service';

/**
 * The channels of the event bus, each with what it carries. A message reaches only who listens at that moment. Two are
 * told though nothing listens now, as they belong to what the system tells: "account_type", "go_to_subscription_tab".
 */
export interface BusMessages {
  // Accounts and the user
  account_type: UserAccount;
  user_accounts_refresh: { calledFromDashboard?: boolean } | void;

  // Tabs and navigation
  toggle_tabbar: 'show' | 'hide';
  open_accounts: 'show' | 'hide';
  selected_tab_change: { tab: string };
  RELOAD_TAB: 'RELOAD_TAB';
  load_iframe_event_handler: { url: string; title: string };
  iframe_back_button_click: void;

  /** A link from outside waits, and the list of accounts is open: it is to go on with it. */
  link_received: void;

  // Alerts inside pages
  hide_alert_component: void;
  show_alert_component: BusAlert | 'add_card_error' | 'encryption__error';
  alert_component: void;
  /** Taken as a click of the alert's close button. */
  event: 'cancel';

  // Offers, top-ups and widgets
  reset_form: void;
  reload_recarga: 'reload_recarga' | void;
  /** A line has one more favourite number. */
  favorite_added: void;

  // Payments
  CANCEL_CLICKED: unknown;
  /** A package no longer renews itself. */
  autopack_delete: 'autopack_delete';
  OTP_FINISHED: { status: string; token: string };
  bancard_data_refresh: 'bancard_manage_card' | 'bancard_bill_payment';
  go_to_subscription_tab: true;

  // Session
  /** `SessionExpiry` hears it, in shell/session, and tells the customer. */
  session_clear_on_token_expired: { news: SessionNews; isShowRetryButton?: boolean };
  social_logout: void;
  social_login_failure: string;
  /** A text, or the key of one. */
  ott_login_failure: string;
}

/** What the customer must hear of their session: each is a row of `notices`. Only a refusal to renew it ends it. */
export type SessionNews = 'refused' | 'inTrouble' | 'clockIsWrong' | 'signOutFailed';

export interface AlertButton {
  text: string;
}

/** What a page's banner shows beside its text. */
export interface AlertExtras {
  link?: { linkUrl: string; linkText: string } | null;
  /** The banner can be closed unless this says no. */
  closeButton?: boolean;
  seconderyButton?: AlertButton | null;
  primaryButton?: AlertButton | null;
}

/** A message for the banner of the page that is shown: `banner.show(alert.type, alert.message, alert)`. */
export interface BusAlert extends AlertExtras {
  type: AlertKind;
  message: string;
}

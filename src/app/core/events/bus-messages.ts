import type { UserAccount } from '../records/account';
import type { AlertKind } from './event-emit.service';

/**
 * Channels of the event bus, with the type of each channel's messages. A message reaches only the listeners that are
 * subscribed when it is sent. "account_type" and "go_to_subscription_tab" have no listener in the app, but the operator
 * requires them.
 */
export interface BusMessages {
  // Messages about accounts and the user
  account_type: UserAccount;
  user_accounts_refresh: { calledFromDashboard?: boolean } | void;

  // Messages about tabs and navigation
  toggle_tabbar: 'show' | 'hide';
  open_accounts: 'show' | 'hide';
  selected_tab_change: { tab: string };
  RELOAD_TAB: 'RELOAD_TAB';
  load_iframe_event_handler: { url: string; title: string };
  iframe_back_button_click: void;

  /** Asks the open list of accounts to load again and then open the deep link that is waiting. */
  link_received: void;

  // Messages about the banner at the head of a page
  hide_alert_component: void;
  show_alert_component: BusAlert | 'add_card_error' | 'encryption__error';
  alert_component: void;
  /** Closes the banner of the open page, as if the user had pressed its close button. */
  event: 'cancel';

  // Messages about offers, top-ups and widgets
  reset_form: void;
  reload_recarga: 'reload_recarga' | void;
  /** Sent after a favourite number was added to a line. */
  favorite_added: void;

  // Messages about payments
  CANCEL_CLICKED: unknown;
  /** Sent after the automatic renewal of a package was cancelled. */
  autopack_delete: 'autopack_delete';
  OTP_FINISHED: { status: string; token: string };
  bancard_data_refresh: 'bancard_manage_card' | 'bancard_bill_payment';
  go_to_subscription_tab: true;

  // Messages about the session
  /** Makes `SessionExpiry` (in shell/session) inform the user about a problem with the session. */
  session_clear_on_token_expired: { name: SessionNoticeName; isShowRetryButton?: boolean };
  social_logout: void;
  social_login_failure: string;
  /** Error of a failed sign-in by a link, as a text or a translation key. */
  ott_login_failure: string;
}

/**
 * Problem with the session that the user must know about. `notices` (in shell/session) contains a text for each
 * problem. Only "refused" ends the session.
 */
export type SessionNoticeName = 'refused' | 'serverError' | 'clockIsWrong' | 'signOutFailed';

export interface AlertButton {
  text: string;
}

/** Optional parts of a page's banner, in addition to its text. */
export interface AlertExtras {
  link?: { linkUrl: string; linkText: string } | null;
  /** Whether the banner can be closed. True by default. */
  closeButton?: boolean;
  seconderyButton?: AlertButton | null;
  primaryButton?: AlertButton | null;
}

/** Message that appears in the banner of the open page. */
export interface BusAlert extends AlertExtras {
  type: AlertKind;
  message: string;
}

import { Injectable, inject } from '@angular/core';
import { BehaviorSubject, Observable } from 'rxjs';
import type { PaymentMethodCode } from '../names/payments';
import type { TabTemplate, UserAccount } from '../records/account';
import { SessionState } from '../state/session-state';

/** Data that a deep link passes to the widget that it opens, such as the amount of a payment. */
export interface CardLink {
  /** Account that the deep link is for. Widgets of other accounts ignore the link. */
  account: UserAccount;
  state: { selectedPaymentMethodName?: PaymentMethodCode; amount?: string; enteredAmount?: string };
}

export type CardLinkEvent = 'DEEPLINK_BILL_PAYMENT' | 'DEEPLINK_AUTO_PAYMENT' | 'DEEPLINK_SUBSCRIPTION';

/**
 * Events of the data-event bus, with the type of each event's value. New listeners also receive the last value.
 * "tab_reload" and "bancard_window_close" have no listener in the app, and "CLOSE_SESSION_LOGOUT_POPUP" is never set,
 * but the operator requires them.
 */
export interface DataEvents extends Record<CardLinkEvent, CardLink> {
  // Events about accounts
  templates_api_data: TabTemplate;
  changes_account_based_on_data: [account: UserAccount | null, flag: boolean];

  // Events about tabs, the header and the size of the window
  tab_reload: string;
  browser_resized: boolean;
  disable_header: boolean;

  // Events that close dialogs
  close_popup: boolean;
  CLOSE_SESSION_LOGOUT_POPUP: boolean;

  /** Makes the profile page open the list of the user's identity documents, if there are any. */
  GOTO_DOCUMENT_LIST: boolean;

  // Events about the sign-in
  CONTINUE_REGISTRATION_AFTER_LOGOUT: boolean;
  SHOW_AUTH0_LOGIN_ERROR: string;
  SHOW_AUTH0_RETRY_POPUP: string;

  /** Sent when the user has changed the consent to the network measurement on another page. */
  UPDATE_NETWORK_CARD: boolean;

  // Events about payment cards and automatic payments
  add_card: string;
  add_card_for_auto_payment: { type: 'add_card_for_auto_payment'; message: string };
  /**
   * Outcome of storing a payment method, which the list of stored methods shows. The message "asyncWompi" isn't shown,
   * but only makes the list load again.
   */
  add_payment_subscription_card: [message: string, type: 'success' | 'error'];
  bancard_window_close: 'bancard_window_close';

  // Events for the purchases page
  setActiveFloatingTab: string;
  /** Main balance of the selected line as the app displays it, or "--" until it has been loaded. */
  coreBalanceData: string;
  coreBalanceDataSegment: unknown;
}

type Key = keyof DataEvents;

/**
 * Events whose last values are kept when the session ends, because they are about the browser window or the next
 * sign-in. All other values may contain a user's data and are cleared.
 */
const outlivesSession: ReadonlySet<Key> = new Set<Key>([
  'disable_header',
  'browser_resized',
  'close_popup',
  'CONTINUE_REGISTRATION_AFTER_LOGOUT',
  'SHOW_AUTH0_LOGIN_ERROR',
  'SHOW_AUTH0_RETRY_POPUP',
]);

/**
 * Data-event bus: one stream for each event, which replays its last value to new listeners. Every value reaches every
 * listener, even if several are set in the same turn of the event loop. A listener that has handled a one-off value
 * sets it back to null.
 */
@Injectable({ providedIn: 'root' })
export class DataEventsService {
  private readonly subjects = new Map<Key, BehaviorSubject<unknown>>();

  constructor() {
    inject(SessionState).onEnd(() => {
      for (const [key, subject] of this.subjects) {
        if (!outlivesSession.has(key) && subject.value !== null) subject.next(null);
      }
    });
  }

  getDataEvent<K extends Key>(key: K): Observable<DataEvents[K] | null> {
    return this.subject(key).asObservable();
  }

  setDataEvent<K extends Key>(key: K, value: DataEvents[K] | null): void {
    this.subject(key).next(value);
  }

  private subject<K extends Key>(key: K): BehaviorSubject<DataEvents[K] | null> {
    let subject = this.subjects.get(key);
    if (!subject) this.subjects.set(key, (subject = new BehaviorSubject<unknown>(null)));
    return subject as BehaviorSubject<DataEvents[K] | null>;
  }
}

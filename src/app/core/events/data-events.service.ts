import { Injectable, inject } from '@angular/core';
import { BehaviorSubject, Observable } from 'rxjs';
import type { PaymentMethodCode } from '../names/payments';
import type { TabTemplate, UserAccount } from '../records/account';
import { SessionState } from '../state/session-state';

/** What a link from outside asks of a widget, on the tab that it opened. */
export interface CardLink {
  /** The widgets of other accounts leave it alone. */
  account: UserAccount;
  state: { selectedPaymentMethodName?: PaymentMethodCode; amount?: string; enteredAmount?: string };
}

export type CardLinkEvent = 'DEEPLINK_BILL_PAYMENT' | 'DEEPLINK_AUTO_PAYMENT' | 'DEEPLINK_SUBSCRIPTION';

/**
 * Values that outlive the moment of sending: a late listener still gets the last one. Nothing listens to "tab_reload" and
 * "bancard_window_close" now, nor sets "CLOSE_SESSION_LOGOUT_POPUP": they belong to what the system tells.
 */
export interface DataEvents extends Record<CardLinkEvent, CardLink> {
  // Accounts
  templates_api_data: TabTemplate;
  changes_account_based_on_data: [account: UserAccount | null, flag: boolean];

  // Tabs and layout
  tab_reload: string;
  browser_resized: boolean;
  disable_header: boolean;

  // Popups
  close_popup: boolean;
  CLOSE_SESSION_LOGOUT_POPUP: boolean;

  /** The profile goes on to the documents, if there are any. */
  GOTO_DOCUMENT_LIST: boolean;

  // Sign-in
  CONTINUE_REGISTRATION_AFTER_LOGOUT: boolean;
  SHOW_AUTH0_LOGIN_ERROR: string;
  SHOW_AUTH0_RETRY_POPUP: string;

  // Widgets
  /** The consent to the measurement was changed elsewhere. */
  UPDATE_NETWORK_CARD: boolean;

  // Cards and automatic payments
  add_card: string;
  add_card_for_auto_payment: { type: 'add_card_for_auto_payment'; message: string };
  /** "asyncWompi" stands for a text that the list of subscriptions finds by itself. */
  add_payment_subscription_card: [message: string, type: 'success' | 'error'];
  bancard_window_close: 'bancard_window_close';

  // Purchases
  setActiveFloatingTab: string;
  /** The main balance as shown; "--" before it is known. */
  coreBalanceData: string;
  coreBalanceDataSegment: unknown;
}

type Key = keyof DataEvents;

/** What belongs to the window or to the sign-in that follows. All else may hold a user's data and ends with the session. */
const outlivesSession: ReadonlySet<Key> = new Set<Key>([
  'disable_header',
  'browser_resized',
  'close_popup',
  'CONTINUE_REGISTRATION_AFTER_LOGOUT',
  'SHOW_AUTH0_LOGIN_ERROR',
  'SHOW_AUTH0_RETRY_POPUP',
]);

/**
 * The data-event bus: one stream a key, which gives its last value to every new listener.
 * Every value set reaches every listener, also when several are set in one turn.
 * A listener that has acted on a one-off value sets the key back to null.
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

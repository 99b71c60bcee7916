import type { SessionNoticeName } from '../events/bus-messages';

/** Result of an attempt to renew the session's tokens. */
export type RenewalResult =
  | 'renewed'
  /**
   * No answer from the back end: the connection is lost, or a Wi-Fi network answered with its own login page. The
   * session may still be valid.
   */
  | 'unanswered'
  /** The back end that renews the session, or its gateway, has an error. */
  | 'serverError'
  /** The device's clock runs so far ahead that new tokens would count as expired, too. */
  | 'clockIsWrong'
  | 'refused'
  /** The session wasn't renewed, because the customer signed out during the renewal or didn't unlock the app. */
  | 'signedOut';

/** Consequences of each result of a renewal. Only a refusal, or the customer's own choice, ends a session. */
export const renewalConsequences: Readonly<Record<RenewalResult, Consequences>> = {
  renewed: { endsSession: false },
  unanswered: { endsSession: false },
  serverError: { endsSession: false, notice: 'serverError' },
  clockIsWrong: { endsSession: false, notice: 'clockIsWrong' },
  refused: { endsSession: true, notice: 'refused' },
  signedOut: { endsSession: true },
};

interface Consequences {
  /**
   * True if the session is over, so that requests that wait for new tokens are dropped. Otherwise they are sent with
   * the old token, and the back end decides whether to accept it.
   */
  endsSession: boolean;
  /** Message that tells the customer why the session was not renewed. `SessionExpiry` shows it. */
  notice?: SessionNoticeName;
}

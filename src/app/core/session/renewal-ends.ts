import type { SessionNews } from '../events/bus-messages';

/** How a renewal of the session's tokens ends. */
export type RenewalEnd =
  | 'renewed'
  /** No connection, or a portal in the back end's place: that says nothing of the session. */
  | 'unanswered'
  /** The back end that renews it, or its gateway, has a fault. */
  | 'inTrouble'
  /** The device's clock runs so far ahead that new tokens would count as expired, too. */
  | 'clockIsWrong'
  | 'refused'
  /** The customer has signed out meanwhile, in any tab, or didn't pass the device's lock. */
  | 'signedOut';

/** What follows from each end. Only a refusal, or the customer's own choice, ends a session. */
export const renewalEnds: Readonly<Record<RenewalEnd, Consequences>> = {
  renewed: { endsSession: false },
  unanswered: { endsSession: false },
  inTrouble: { endsSession: false, told: 'inTrouble' },
  clockIsWrong: { endsSession: false, told: 'clockIsWrong' },
  refused: { endsSession: true, told: 'refused' },
  signedOut: { endsSession: true },
};

interface Consequences {
  /** What waited for new tokens is dropped. Else it goes out with the present one, and whoever it goes to judges. */
  endsSession: boolean;
  /** What the customer hears of it, from `SessionExpiry`. */
  told?: SessionNews;
}

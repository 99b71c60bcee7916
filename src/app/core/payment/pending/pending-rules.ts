import { backEndTime, isBackEndTimeKnown } from '../../storage/back-end-time';
import { type PendingPayment, type PendingState, pendingPayments, userUUID } from '../../storage/stored-keys';
import { thingsPaidBy } from './paid-things';
import type { FollowedPayment, Payment } from '../payment';
import { factsOfMethod, mayHavePaid } from '../payment-facts';
import { type StartedPayment, isWatchedFor } from './pending-payments';
import { ageOf, pendingChanges, pendingPayment, setPendingPayment } from './pending-records';

const HOUR = 60 * 60_000;
/** Milliseconds for which a payment stays pending if its outcome is never known. Banks decide within this time. */
const PENDING_LIMIT = 72 * HOUR;
/**
 * Milliseconds for which a purchase without an order stays pending. This time is short, because such purchases are
 * delivered at once or never.
 */
const PENDING_LIMIT_WITHOUT_ORDER = HOUR;

/**
 * Tells what happens to a payment when the app opens its progress page: "sent" if the customer may be charged outside the
 * app from then on, otherwise "opened".
 */
export function eventOutside({ method, actions }: Pick<StartedPayment, 'method' | 'actions'>): 'sent' | 'opened' {
  // If the customer accepts the payment in another app and confirms it in this one, only the confirmation pays.
  return !method || (factsOfMethod(method).payableOutside && !actions) ? 'sent' : 'opened';
}

/**
 * Tells whether the customer can pay an order outside the app. An order with `actions` is only paid once they confirm
 * it in the app.
 */
export function canBePaidOutside({ method, actions }: PendingPayment): boolean {
  return factsOfMethod(method).payableOutside !== undefined && !actions;
}

/**
 * States of a payment about which the customer is warned before they pay for the same thing. They include a success that
 * nobody has read yet.
 */
const warnedStates: readonly PendingState[] = ['unknown', 'underWay', 'success'];

/**
 * Returns the user's pending payments for the same thing as `payment`: the same package or a top-up for the same line,
 * or one of the same bills. Leaves out `payment` itself while this browser tab waits for its outcome.
 */
export function pendingPaymentsLike(payment: Partial<Payment | FollowedPayment>): readonly PendingPayment[] {
  // Read the signal, so that templates that call this function are updated when a pending payment changes.
  pendingChanges();
  return pendingPaymentsFor(thingsPaidBy(payment)).filter((pending) => !isWatchedFor(pending, payment));
}

/**
 * Whether the customer has paid for the same thing by another payment, or may have, since they opened the order `id`
 * without paying it. Refused payments don't count.
 */
export function isPaidOtherwise(id: string): boolean {
  const order = pendingPayment(id);
  if (order?.state !== 'opened') return false;
  const { things = [], earlier = [], isPaidOtherwise = false } = order;
  return isPaidOtherwise || pendingPaymentsFor(things).some((other) => !earlier.includes(other.id));
}

const pendingPaymentsFor = (things: readonly string[]): readonly PendingPayment[] =>
  (pendingPayments.get() ?? []).filter(
    (pending) =>
      pending.user === userUUID.get() &&
      warnedStates.includes(pending.state) &&
      !isOld(pending) &&
      pending.things?.some((thing) => things.includes(thing)),
  );

/** Removes old pending payments of other users, because those users may never sign in on this device again. */
export function forgetOldPayments(): void {
  for (const payment of pendingPayments.get() ?? []) {
    // Records of earlier app versions contain no time, and a phone whose clock was wrong may have noted one in the
    // future. Set it to now, so that their age is counted from here on.
    if (!payment.at || (ageOf(payment) < 0 && isBackEndTimeKnown())) restart(payment);
    else if (payment.user !== userUUID.get() && isOld(payment)) setPendingPayment(payment.id);
  }
}

function restart(payment: PendingPayment): void {
  const link = payment.at ? payment.link : undefined;
  setPendingPayment(payment.id, { ...payment, at: backEndTime(), link });
}

/** Whether a payment isn't pending any more. False while the time is unknown, because the user may have set the clock. */
export const isOld = (payment: PendingPayment): boolean =>
  isBackEndTimeKnown() && ageOf(payment) >= pendingLimitOf(payment);

function pendingLimitOf({ sealed, account, method, state }: PendingPayment): number {
  if (sealed) return PENDING_LIMIT;
  if (!account || !method) return PENDING_LIMIT_WITHOUT_ORDER;
  const { payableOutside } = factsOfMethod(method);
  // Orders that the app hasn't paid stay pending as long as the customer can pay them outside the app. All others stay
  // pending for `PENDING_LIMIT`, because a bank may still decide on them.
  return payableOutside && (state === 'opened' || !mayHavePaid(method)) ? payableOutside.hours * HOUR : PENDING_LIMIT;
}

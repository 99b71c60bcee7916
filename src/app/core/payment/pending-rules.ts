import { type PendingPayment, pendingPayments, userUUID } from '../storage/stored-keys';
import { thingsPaidBy } from './paid-things';
import type { FollowedPayment, Payment } from './payment';
import { factsOfMethod, mayHavePaid } from './payment-facts';
import {
  type StartedPayment,
  ageOf,
  isWatchedFor,
  setPendingPayment,
  pendingChanges,
  pendingPayment,
} from './pending-payments';

const HOUR = 60 * 60_000;
/** Milliseconds for which a payment stays pending if its outcome is never known. Banks decide within this time. */
const PENDING_LIMIT = 72 * HOUR;
/**
 * Milliseconds for which a purchase without an order stays pending. This time is short, because such purchases are
 * delivered at once or never.
 */
const PENDING_LIMIT_WITHOUT_ORDER = HOUR;

/**
 * Returns the state of an order whose payment continues outside the app: "unknown" if the customer may have been
 * charged or may still be charged there, otherwise "opened". `isBack` is true once the customer has returned.
 */
export function stateOutside(
  { orderId = '', method, actions }: Pick<StartedPayment, 'orderId' | 'method' | 'actions'>,
  isBack: boolean,
): 'unknown' | 'opened' {
  const { state = 'opened' } = pendingPayment(orderId) ?? {};
  const wasSent = state !== 'opened' && mayHavePaid(method);
  const { payableOutside } = factsOfMethod(method);
  // If the customer accepts the payment in another app and confirms it in this one, only the confirmation pays.
  const isPayable = payableOutside && !actions && !(isBack && payableOutside.until === 'return');
  return isPayable || wasSent || !method ? 'unknown' : 'opened';
}

/**
 * Tells whether the customer can pay an order outside the app. An order with `actions` is only paid once they confirm
 * it in the app.
 */
export function canBePaidOutside({ method, actions }: PendingPayment): boolean {
  return factsOfMethod(method).payableOutside !== undefined && !actions;
}

/**
 * Returns the user's pending payments for the same thing as `payment`: the same package or a top-up for the same line,
 * or one of the same bills. Leaves out `payment` itself while this browser tab waits for its outcome.
 */
export function pendingPaymentsLike(payment: Partial<Payment | FollowedPayment>): readonly PendingPayment[] {
  // Read the signal, so that templates that call this function are updated when a pending payment changes.
  pendingChanges();
  const things = thingsPaidBy(payment);
  return (pendingPayments.get() ?? []).filter(
    (pending) =>
      pending.user === userUUID.get() &&
      (pending.state === 'unknown' || pending.state === 'underWay') &&
      !isOld(pending) &&
      !isWatchedFor(pending, payment) &&
      pending.things?.some((thing) => things.includes(thing)),
  );
}

/** Removes old pending payments of other users, because those users may never sign in on this device again. */
export function forgetOldPayments(): void {
  for (const payment of pendingPayments.get() ?? []) {
    // Records of earlier app versions contain no time. Set it to now, so that their age is counted from here on.
    if (!payment.at) setPendingPayment(payment.id, { ...payment, at: Date.now(), link: undefined });
    else if (payment.user !== userUUID.get() && isOld(payment)) setPendingPayment(payment.id);
  }
}

export const isOld = (payment: PendingPayment): boolean => ageOf(payment) >= pendingLimitOf(payment);

function pendingLimitOf({ sealed, account, method, state }: PendingPayment): number {
  if (sealed) return PENDING_LIMIT;
  if (!account || !method) return PENDING_LIMIT_WITHOUT_ORDER;
  const { payableOutside } = factsOfMethod(method);
  // Orders that the app hasn't paid stay pending as long as the customer can pay them outside the app. All others stay
  // pending for `PENDING_LIMIT`, because a bank may still decide on them.
  return payableOutside && (state === 'opened' || !mayHavePaid(method)) ? payableOutside.hours * HOUR : PENDING_LIMIT;
}

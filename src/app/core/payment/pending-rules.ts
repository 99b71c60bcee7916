import { type PendingPayment, pendingPayments, userUUID } from '../storage/stored-keys';
import { thingsPaidBy } from './paid-things';
import type { FollowedPayment, Payment } from './payment';
import { factsOfMethod, mayHavePaid } from './payment-facts';
import {
  type StartedPayment,
  ageOf,
  isWatchedFor,
  keepPendingPayment,
  pendingChanges,
  pendingPayment,
} from './pending-payments';

const HOUR = 60 * 60_000;
/** Milliseconds for which a payment stays pending that nobody decides. Banks have decided by then. */
const MEMORY = 72 * HOUR;
/** Milliseconds for which a purchase without an order stays pending: it is delivered at once, or never. */
const MEMORY_WITHOUT_ORDER = HOUR;

/** How an order stands when its customer is led outside the app to pay it, or has come back from there. */
export function stateOutside(
  { orderId = '', method, actions }: Pick<StartedPayment, 'orderId' | 'method' | 'actions'>,
  isBack: boolean,
): 'unknown' | 'opened' {
  const { state = 'opened' } = pendingPayment(orderId) ?? {};
  const wasSent = state !== 'opened' && mayHavePaid(method);
  const { payableOutside } = factsOfMethod(method);
  // What the customer accepts elsewhere and confirms here is paid by the confirmation alone.
  const isPayable = payableOutside && !actions && !(isBack && payableOutside.until === 'return');
  return isPayable || wasSent || !method ? 'unknown' : 'opened';
}

/** Whether an order that was only opened may still be paid where the app can't see it. */
export function canBePaidOutside({ method, actions }: PendingPayment): boolean {
  return factsOfMethod(method).payableOutside !== undefined && !actions;
}

/**
 * The user's pending payments for the same thing: the same package or a top-up for the same line, or a bill in common.
 * The payment itself isn't one of them while this tab watches it.
 */
export function pendingPaymentsLike(payment: Partial<Payment | FollowedPayment>): readonly PendingPayment[] {
  // Callers in templates update with the records.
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

/** Removes old records of other users, whom nobody asks for them. */
export function forgetOldPayments(): void {
  for (const payment of pendingPayments.get() ?? []) {
    // Earlier versions stored no time: it begins to count now.
    if (!payment.at) keepPendingPayment(payment.id, { ...payment, at: Date.now(), link: undefined });
    else if (payment.user !== userUUID.get() && isOld(payment)) keepPendingPayment(payment.id);
  }
}

/** Whether nobody will decide the payment any more. */
export const isOld = (payment: PendingPayment): boolean => ageOf(payment) >= memoryOf(payment);

function memoryOf({ sealed, account, method, state }: PendingPayment): number {
  if (sealed) return MEMORY;
  if (!account || !method) return MEMORY_WITHOUT_ORDER;
  const { payableOutside } = factsOfMethod(method);
  // Only a request of the app's own is decided by the bank in its own time.
  return payableOutside && (state === 'opened' || !mayHavePaid(method)) ? payableOutside.hours * HOUR : MEMORY;
}

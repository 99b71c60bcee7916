import { signal } from '@angular/core';
import type { PaymentMethodCode } from '../names/payments';
import { generateUUId } from '../state/uuid';
import {
  type PendingPayment,
  asyncWompiApiData,
  paymentTypeForDeeplink,
  pendingPayments,
  userUUID,
} from '../storage/stored-keys';
import { isPageSeen } from '../ui/hide-page';
import { whenSeen } from '../ui/when-seen';
import { thingsPaidBy } from './paid-things';
import type { PackagePurchase, PaidSubject, Payment, TopUp } from './payment';
import type { Outcome } from './payment-facts';

/*
 * A pending payment may have been charged, and its customer doesn't know the outcome. Its record holds what is needed to
 * ask for the order and to go on with it. It belongs to the order, as another tab may pay something else meanwhile.
 *
 * The tab that will tell the outcome holds a lock. Once no tab does, because the page was reloaded, closed or left for a
 * bank's, `PendingOrdersService` asks the back end and tells the customer.
 *
 * Every request needs this file: what depends on the method of a payment stands in `pending-rules.ts`.
 */

/** What is known of a payment when it begins. */
export interface StartedPayment {
  /** Undefined for purchases without an order: nobody can be asked for their outcome. */
  readonly orderId?: string;
  readonly payment?: Pick<Payment, 'paymentFlowName' | 'selectedAccountNumber'> &
    Pick<TopUp, 'thirdPartyNumber'> &
    Pick<PackagePurchase, 'renews'>;
  readonly method?: PaymentMethodCode;
  /** The wallet account that pays a bill. */
  readonly payerAccount?: string;
  /** What is paid, in words for the customer. */
  readonly subject?: PaidSubject;
  /** What the customer has to accept in another app before they confirm it here. */
  readonly actions?: PendingPayment['actions'];
  /** Link back to the page on which the customer still has something to do. */
  readonly link?: string;
}

/**
 * How a watch ends. An outcome is what the customer has read: after "warning" they know that the payment is still being
 * processed. "undone": this attempt did nothing, and the record becomes what it was before. "unread": the outcome is
 * unknown, and the customer has yet to be told so.
 */
export type WatchEnd = Outcome | 'undone' | 'unread';
export type EndWatch = (end: WatchEnd) => void;

/** Milliseconds during which a start leads back to a payment that the customer still has to confirm. */
const WAY_BACK = 60 * 60_000;

export const lockOf = (id: string) => `kelda-payment-${id}`;

/** Changes whenever a record does, also in another tab: `PaymentOutcomeService` listens for that. */
export const pendingChanges = signal(0);
export const notePendingChange = (): void => pendingChanges.update((count) => count + 1);

/** The payments that this tab watches, with the ids of their records. */
const watches = new Set<{ readonly id: string; readonly payment?: object }>();

/** A payment that was made anew with another amount counts as the same one. */
const originalOf = (payment: object & Partial<Pick<Payment, 'madeFrom'>>): object => payment.madeFrom ?? payment;

/**
 * Keeps a payment as pending until the returned function is called; a second call changes nothing. Several can watch the
 * same order, such as a page and the request that it sends: each adds what it knows. `state`: "opened" if the app sends
 * nothing that pays, but leads the customer to where they can.
 */
export function watchPayment(started: StartedPayment = {}, state: 'unknown' | 'opened' = 'unknown'): EndWatch {
  const user = userUUID.get() ?? '';
  const id = started.orderId || generateUUId();
  const before = pendingPayment(id);
  keepPendingPayment(id, { ...recordOf(started), ...before, id, user, at: Date.now(), state });
  const watch = { id, payment: started.payment && originalOf(started.payment) };
  watches.add(watch);
  let unlock: () => void = () => undefined;
  const isOver = new Promise<void>((resolve) => (unlock = resolve));
  // In browsers without locks, other tabs tell the outcome, too.
  void (navigator as Partial<Navigator>).locks?.request(lockOf(id), { mode: 'shared' }, () => isOver);

  /** After a sign-out the record stays as it is: its customer is told when they sign in again. */
  const change = (changed: (payment: PendingPayment) => PendingPayment | undefined) => {
    const payment = pendingPayment(id);
    if (payment && userUUID.get() === user) keepPendingPayment(id, changed(payment));
  };
  const finish = (end: WatchEnd) => {
    unlock();
    watches.delete(watch);
    change((payment) => {
      if (end === 'undone') return before;
      if (end === 'unread') return { ...payment, state: 'unknown' };
      return end === 'warning' ? knownUnderWay(payment) : undefined;
    });
  };
  let hasEnded = false;
  return (end) => {
    if (hasEnded) return;
    hasEnded = true;
    if (end === 'undone' || end === 'unread') return finish(end);
    // The app may be closed before anybody has looked at it.
    if (!isPageSeen() && end !== 'warning') change((payment) => ({ ...payment, state: end }));
    whenSeen(() => finish(end));
  };
}

/** The customer has read that the payment is still being processed. An order that was only opened stays so. */
export function knownUnderWay(payment: PendingPayment): PendingPayment {
  return { ...payment, state: payment.state === 'opened' ? 'opened' : 'underWay' };
}

/** The customer has paid an opened order, or keeps what they need to pay it later, such as its QR code. */
export function expectPayment(id: string): void {
  const payment = pendingPayment(id);
  if (payment) keepPendingPayment(id, { ...payment, state: 'underWay' });
}

export function pendingPayment(id: string): PendingPayment | undefined {
  return pendingPayments.get()?.find((payment) => payment.id === id);
}

/** Replaces the record of a payment. Without a new one the payment is no longer pending. */
export function keepPendingPayment(id: string, payment?: PendingPayment): void {
  const others = (pendingPayments.get() ?? []).filter((other) => other.id !== id);
  const payments = payment ? [...others, payment] : others;
  pendingPayments.set(payments.length ? payments : undefined);
  notePendingChange();
}

/** Whether this tab is making that very payment. */
export const isWatchedFor = ({ id }: PendingPayment, payment: object): boolean =>
  [...watches].some((watch) => watch.id === id && watch.payment === originalOf(payment));

/** The user's payments that no tab watches any more. */
export async function unwatchedPayments(): Promise<readonly PendingPayment[]> {
  const user = userUUID.get();
  const { held = [] } = (await (navigator as Partial<Navigator>).locks?.query()) ?? {};
  const locks = held.map(({ name }) => name);
  return (pendingPayments.get() ?? []).filter(
    (payment) => payment.user === user && !locks.includes(lockOf(payment.id)),
  );
}

/** Some browsers don't tell which payments other tabs watch. */
export const knowsWatched = (): boolean => (navigator as Partial<Navigator>).locks !== undefined;

/** Returns the link to a payment that the customer still has to confirm, once. */
export async function wayBackToPayment(): Promise<string | undefined> {
  const payment = (await unwatchedPayments()).findLast((left) => left.link && ageOf(left) < WAY_BACK);
  if (payment) keepPendingPayment(payment.id, { ...payment, link: undefined });
  return payment?.link;
}

export const ageOf = ({ at = Date.now() }: PendingPayment): number => Date.now() - at;

/**
 * The method of an order whose return link names none. An order that an earlier version followed has no record: the
 * browser's note of the last chosen method is all there is. A new account at Wompi has no order.
 */
export function methodUnderWay(orderId: string): PaymentMethodCode | undefined {
  if (!orderId && asyncWompiApiData.get()) return 'Async_Wompi';
  return pendingPayment(orderId)?.method ?? paymentTypeForDeeplink.get();
}

/** Holds only what a question for the order, a warning, or the page that follows the payment needs. */
function recordOf({ orderId, payment, ...started }: StartedPayment): Partial<PendingPayment> {
  const { method, payerAccount, subject, actions, link } = started;
  const { paymentFlowName: flow, selectedAccountNumber: account, thirdPartyNumber, renews } = payment ?? {};
  const things = payment && thingsPaidBy(payment);
  return orderId
    ? { flow, account, method, things, thirdPartyNumber, renews, payerAccount, subject, actions, link }
    : { flow, method, things, subject };
}

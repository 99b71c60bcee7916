import type { PaymentMethodCode } from '../../names/payments';
import { generateUUId } from '../../state/uuid';
import { backEndTime } from '../../storage/back-end-time';
import { type PendingPayment, type PendingState, pendingPayments, userUUID } from '../../storage/stored-keys';
import { whenRead } from '../../ui/when-read';
import { thingsPaidBy } from './paid-things';
import type { PackagePurchase, PaidSubject, Payment, TopUp } from '../payment';
import type { Outcome } from '../payment-facts';
import { type PaymentEvent, stateAfter } from './payment-life';
import { lockOf, noteUnlocking, pendingPayment, setPendingPayment } from './pending-records';

/*
 * A payment is pending while it may have been charged and its customer hasn't read the outcome. Its record contains the
 * data needed to ask for the outcome of the order and to continue the payment. Each order has its own record, because
 * another browser tab may pay something else at the same time. `payment-life.ts` lists the states of a record.
 *
 * The tab that will show the outcome holds a lock. If no tab holds it any more, because the page was reloaded, closed
 * or replaced by a bank's page, `PendingOrdersService` asks the back end and informs the customer.
 */

/** Data about a payment that are known when it begins. */
export interface StartedPayment {
  /** Id of the order. Undefined for purchases without an order, whose outcome can't be requested later. */
  readonly orderId?: string;
  readonly payment?: Pick<Payment, 'paymentFlowName' | 'selectedAccountNumber'> &
    Pick<TopUp, 'thirdPartyNumber'> &
    Pick<PackagePurchase, 'renews'>;
  /** Package that the customer gets in place of the one in `payment`, because they buy it on credit. */
  readonly borrowed?: PackagePurchase['packageInfo'];
  readonly method?: PaymentMethodCode;
  /** Wallet account that pays a bill. */
  readonly payerAccount?: string;
  /** Description of the payment for the customer. */
  readonly subject?: PaidSubject;
  /**
   * Texts and buttons of the page that is shown while the customer accepts the payment in the bank's app. They then
   * confirm the payment in Kelda.
   */
  readonly actions?: PendingPayment['actions'];
  /** Link back to the payment, if the customer still has to confirm it in Kelda. */
  readonly link?: string;
  /** Ids of the payments for the same thing that are pending already. */
  readonly earlier?: readonly string[];
  /** True if the request itself pays nothing, but leads to the page or app in which the customer pays. */
  readonly leadsOn?: boolean;
}

/**
 * Reason why the app stops following a payment. "success", "failed" and "warning" (still being processed): the page
 * shows this outcome now. "undone": the attempt to pay had no effect, so the app resets its own record of the payment to
 * what it was before. "unread": the outcome is unknown, and no page tells the customer so.
 */
export type WatchEnd = Outcome | 'undone' | 'unread';
export type EndWatch = (end: WatchEnd) => void;

/** Payments whose outcome this browser tab will show, with the ids of their records. */
const watches = new Set<{ readonly id: string; readonly payment?: object }>();

/** Returns the first record of a payment, by which copies with a new price are recognised as the same payment. */
const originalOf = (payment: object & Partial<Pick<Payment, 'madeFrom'>>): object => payment.madeFrom ?? payment;

/**
 * Stores a payment as pending until the customer has read its outcome. Call the returned function when the page shows
 * the outcome. If a page and its request both watch the same order, their data are combined in one record. `event` is
 * "opened" if the app doesn't send the payment itself, but opens a page on which the customer can pay.
 */
export function watchPayment(started: StartedPayment = {}, event: 'sent' | 'opened' = 'sent'): EndWatch {
  const user = userUUID.get() ?? '';
  const id = started.orderId || generateUUId();
  const before = pendingPayment(id);
  const first = event === 'sent' ? 'unknown' : 'opened';
  const state = before ? stateAfter(before.state, event) : first;
  if (state !== 'gone') setPendingPayment(id, { ...recordOf(started), ...before, id, user, at: backEndTime(), state });
  const watch = { id, payment: started.payment && originalOf(started.payment) };
  watches.add(watch);
  let unlock: () => void = () => undefined;
  const isOver = new Promise<void>((resolve) => (unlock = resolve));
  // The lock tells other browser tabs that this one will show the outcome. In browsers without locks, several tabs may
  // show it.
  const lock = (navigator as Partial<Navigator>).locks?.request(lockOf(id), { mode: 'shared' }, () => isOver);

  // If the user signs out, the record stays as it is, so that they learn the outcome after the next sign-in.
  const isOwn = () => userUUID.get() === user;
  const close = () => {
    unlock();
    noteUnlocking(lock);
    watches.delete(watch);
  };
  let hasEnded = false;
  return (end) => {
    if (hasEnded) return;
    hasEnded = true;
    if (end === 'undone' && isOwn()) setPendingPayment(id, before);
    if (end === 'undone' || end === 'unread') return close();
    // Let other pages ask for the outcome of a payment that is still being processed.
    if (end === 'warning') close();
    else if (isOwn()) notePaymentEvent(id, end === 'success' ? 'succeeded' : 'failed');
    const told = pendingPayment(id)?.state;
    whenRead(() => {
      close();
      if (isOwn()) noteRead(id, told);
    });
  };
}

/** Notes that the customer has read in which state a payment is. Does nothing if that state has changed meanwhile. */
export function noteRead(id: string, told: PendingState | undefined): void {
  if (pendingPayment(id)?.state === told) notePaymentEvent(id, 'read');
}

/** Changes the state of a pending payment, or deletes its record at the end of its life. */
export function notePaymentEvent(id: string, event: PaymentEvent): void {
  const payment = pendingPayment(id);
  if (!payment) return;
  const state = stateAfter(payment.state, event);
  if (state === payment.state) return;
  setPendingPayment(id, state === 'gone' ? undefined : { ...payment, state });
  if (state === 'success') notePaidOtherwise(payment);
}

/**
 * Notes in the records of open orders that the customer has paid for the same thing by another payment. The record of
 * that payment is deleted once they have read its outcome, while a browser tab with an open order may be asleep.
 */
function notePaidOtherwise({ id, user, things }: PendingPayment): void {
  for (const other of pendingPayments.get() ?? []) {
    const isOpenOrder = other.id !== id && other.user === user && other.state === 'opened';
    if (isOpenOrder && other.things?.some((thing) => things?.includes(thing)))
      setPendingPayment(other.id, { ...other, isPaidOtherwise: true });
  }
}

/** Whether this browser tab will show the outcome of exactly this payment. */
export const isWatchedFor = ({ id }: PendingPayment, payment: object): boolean =>
  [...watches].some((watch) => watch.id === id && watch.payment === originalOf(payment));

/**
 * Returns the content for the record of a pending payment: the data needed to request the outcome, to warn the customer
 * about the payment, and to open the page that follows it.
 */
function recordOf({ orderId, payment, ...started }: StartedPayment): Partial<PendingPayment> {
  const { borrowed, method, payerAccount, subject, actions, link, earlier } = started;
  const { paymentFlowName: flow, selectedAccountNumber: account, thirdPartyNumber, renews } = payment ?? {};
  const instead = borrowed && { ...payment, paymentFlowName: 'compras' as const, packageInfo: borrowed };
  const things = payment && [...new Set([payment, instead ?? payment].flatMap(thingsPaidBy))];
  return orderId
    ? { flow, account, method, things, thirdPartyNumber, renews, payerAccount, subject, actions, link, earlier }
    : { flow, method, things, subject };
}

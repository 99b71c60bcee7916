/*
 * Checks the life of a pending payment from the first event until its customer has read the
 * outcome, and how such payments are found, expire and are encrypted. Tests start a watch with
 * `watchPayment`, end it or note further events, and then look at the record or at what
 * `pendingPaymentsLike` finds. Fake timers drive everything that depends on time: a record changes
 * through reading only when a test lets time pass. Each test begins with an empty `localStorage`,
 * a signed-in "ana" and a fresh fake clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PaymentMethodCode } from '../../names/payments';
import {
  type PendingPayment,
  paymentTypeForDeeplink,
  pendingPayments,
  tokenExpiry,
  tokenLocalRequestTime,
  tokenServerRequestTime,
  userUUID,
} from '../../storage/stored-keys';
import type { Payment } from '../payment';
import type { PaymentEvent } from './payment-life';
import { type WatchEnd, notePaymentEvent, watchPayment } from './pending-payments';
import { methodOfOrder, pendingPayment, setPendingPayment, takePaymentLink } from './pending-records';
import { eventOutside, forgetOldPayments, isPaidOtherwise, pendingPaymentsLike } from './pending-rules';
import { sealPendingPayments, unsealPendingPayments } from './sealed-pending-payments';

const payment = { paymentFlowName: 'recargas', selectedAccountNumber: '701', thirdPartyNumber: '702' } as const;
const order = { orderId: 'PO-1', payment, method: 'Async_Nequi' } as const;
const HOUR = 60 * 60_000;
/** Lets the customer read what the page shows. */
const read = () => vi.advanceTimersByTimeAsync(2000);

beforeEach(() => {
  // Replaces `Date` as well as the timers, so advancing the timers also moves the times from which
  // the age of a record is counted.
  vi.useFakeTimers();
  localStorage.clear();
  userUUID.set('ana');
});
afterEach(() => vi.useRealTimers());

// Each row runs through the table in `payment-life.ts`. For example, "sent" gives "unknown",
// "read" then gives "underWay", and "succeeded" gives "success". An expected state of `undefined`
// stands for "gone", when the record is deleted. The last column tells whether a new payment for
// the same thing would bring a warning, which "opened" and "failed" don't.
test.each<[what: string, events: PaymentEvent[], state: PendingPayment['state'] | undefined, warns: boolean]>([
  ['a page opens on which the customer can pay', ['opened'], 'opened', false],
  ['the customer leaves that page', ['opened', 'read'], 'opened', false],
  ['the customer has paid there', ['opened', 'succeeded'], 'success', true],
  ['the customer has saved the QR code', ['opened', 'arranged'], 'underWay', true],
  ['the bank has refused an order that the app never sent', ['opened', 'failed'], undefined, false],
  ['the app sends the payment', ['sent'], 'unknown', true],
  ['the customer reads that it is being processed', ['sent', 'read'], 'underWay', true],
  ['the payment succeeds', ['sent', 'succeeded'], 'success', true],
  ['the customer reads that it has succeeded', ['sent', 'succeeded', 'read'], undefined, false],
  ['it succeeds after the customer has waited for it', ['sent', 'read', 'succeeded'], 'success', true],
  ['the payment is refused', ['sent', 'failed'], 'failed', false],
  ['the customer reads that it was refused', ['sent', 'failed', 'read'], undefined, false],
  ['the customer tries a refused order again', ['sent', 'failed', 'sent'], 'unknown', true],
  ['an order that wasn’t charged continues on another page', ['sent', 'failed', 'opened'], 'opened', false],
])('the life of a payment: %s', (_, [first, ...events], state, warns) => {
  // "unread" ends the watch without the customer having read anything, so the state stays as the
  // event left it.
  watchPayment(order, first === 'opened' ? first : 'sent')('unread');
  for (const event of events) {
    // These two events begin an attempt to pay, so they pass through a new watch of the same
    // order. The others are noted on the existing record by its id.
    if (event === 'sent' || event === 'opened') watchPayment(order, event)('unread');
    else notePaymentEvent('PO-1', event);
  }
  expect(pendingPayment('PO-1')?.state).toBe(state);
  expect(pendingPaymentsLike({ ...payment })).toHaveLength(warns ? 1 : 0);
});

test('one record contains what a page and its request know, until the customer has read the outcome', async () => {
  const endPage = watchPayment({ ...order, payerAccount: '703' });
  // After the return from an outside page, the app knows only some data of the payment.
  const endRequest = watchPayment({ orderId: 'PO-1', payment: { ...payment, thirdPartyNumber: undefined } });
  // The request knows no `thirdPartyNumber` and no `payerAccount`. Both must survive from the
  // page's watch, and there must still be just one record.
  const known = { user: 'ana', flow: 'recargas', account: '701', thirdPartyNumber: '702', payerAccount: '703' };
  expect(pendingPayments.get()).toEqual([expect.objectContaining({ id: 'PO-1', ...known })]);
  endRequest('success');
  // A later "warning" from the page must not replace the success that the request has already
  // reported.
  endPage('warning');
  // One second is too short to count as reading, so the record is still there. The two seconds
  // that follow are enough.
  await vi.advanceTimersByTimeAsync(1000);
  expect(pendingPayment('PO-1')?.state).toBe('success');
  await read();
  expect(pendingPayments.get()).toBeUndefined();
});

test('restores the record of a payment after an attempt to pay that had no effect', async () => {
  const endPage = watchPayment({ ...order, link: '/status' });
  watchPayment(order)('undone');
  expect(pendingPayment('PO-1')?.link).toBe('/status');
  endPage('warning');
  // The state becomes "underWay" only once the customer has read the warning. Without this wait,
  // the attempt below would begin from "unknown" and go back to that.
  await read();
  watchPayment(order)('undone');
  expect(pendingPayment('PO-1')?.state).toBe('underWay');
  // Nothing was stored for PO-2 before this attempt, so undoing it leaves no record.
  watchPayment({ ...order, orderId: 'PO-2' })('undone');
  expect(pendingPayment('PO-2')).toBeUndefined();
});

test('keeps an outcome that arrives after a sign-out for its customer', () => {
  const end = watchPayment(order);
  userUUID.set('bruno');
  // The watch belongs to "ana", who is no longer signed in. The outcome must neither delete the
  // record nor pass it to "bruno".
  end('success');
  expect(pendingPayment('PO-1')).toMatchObject({ user: 'ana' });
});

test('keeps an outcome that arrives while the browser tab is hidden, until the customer has read it', async () => {
  const look = (hidden: boolean) => {
    // Covers the inherited property with one on `document` itself. `configurable` allows the later
    // calls to redefine it and the end of the test to delete it, which uncovers the inherited one
    // for other tests.
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  };
  look(true);
  watchPayment(order)('success');
  // These two seconds pass while the tab is hidden, so they don't count as reading.
  await read();
  look(false);
  // One second in view, followed by two hidden ones, isn't enough either: the record must still
  // say "success" below.
  await vi.advanceTimersByTimeAsync(1000);
  look(true);
  await read();
  expect(pendingPayment('PO-1')?.state).toBe('success');
  look(false);
  await read();
  expect(pendingPayment('PO-1')).toBeUndefined();
  Reflect.deleteProperty(document, 'hidden');
});

test('a tap answers an outcome, unless it follows so soon that it was meant for the page before', async () => {
  watchPayment(order)('success');
  // Comes at the same moment as the outcome, so it can't be an answer to it. If it counted, the
  // record would be gone at the check after 600 ms.
  document.dispatchEvent(new Event('pointerdown'));
  await vi.advanceTimersByTimeAsync(600);
  expect(pendingPayment('PO-1')?.state).toBe('success');
  document.dispatchEvent(new Event('pointerdown'));
  // Advances no time, but lets timers that are due and pending promises run. Only 600 ms have
  // passed in all, less than reading takes, so it is the second tap that removes the record.
  await vi.advanceTimersByTimeAsync(0);
  expect(pendingPayment('PO-1')).toBeUndefined();
});

// Tests for finding pending payments

const pay = (more: object) => ({ selectedAccountNumber: '701', ...more }) as unknown as Payment;
const bill = (invoiceId: string) =>
  pay({ paymentFlowName: 'factura', purchaseOrderDetail: { invoiceId: { value: invoiceId } } });
const bills = (...mobile: string[]) => pay({ paymentFlowName: 'factura', invoices: { home: [], mobile } });
const offer = (id: string, more = {}) =>
  pay({ paymentFlowName: 'compras', packageInfo: { offerId: { value: id } }, ...more });
/**
 * The key of a transfer names only the line that receives it, such as "transfer 702", and not the
 * account that pays.
 */
const transfer = (targetMsisdn: string) => pay({ paymentFlowName: 'saldoTransfer', targetMsisdn });
const topUp = (more = {}) => pay({ paymentFlowName: 'recargas', ...more });

// Columns: description, pending payment, next payment, number of matches. Two payments match if
// `thingsPaidBy` gives them a key in common. A purchase whose `packageInfo` names no package gets
// a key that begins with "loan", so it doesn't match one that begins with "package P-1".
test.each([
  ['the same bill', bill('F-1'), bill('F-1'), 1],
  ['a later bill of the same account', bill('F-1'), bill('F-2'), 0],
  ['one of several bills', bills('F-1', 'F-2'), bill('F-2'), 1],
  ['several bills, one of which is pending', bill('F-2'), bills('F-1', 'F-2'), 1],
  ['the same package', offer('P-1'), offer('P-1'), 1],
  ['another package', offer('P-1'), offer('P-2'), 0],
  ['the same package for another line', offer('P-1'), offer('P-1', { thirdPartyNumber: '702' }), 0],
  ['the renewal of the same package', offer('P-1'), pay({ paymentFlowName: 'autoPacks', offerId: 'P-1' }), 1],
  ['a top-up of the same line with another amount', topUp({ enteredAmount: 5 }), topUp({ enteredAmount: 10 }), 1],
  ['a top-up of another line', topUp(), topUp({ thirdPartyNumber: '702' }), 0],
  ['a loan after a loan', pay({ paymentFlowName: 'compras', packageInfo: {} }), offer(''), 1],
  ['a package after a loan', pay({ paymentFlowName: 'compras', packageInfo: {} }), offer('P-1'), 0],
  ['a transfer to the same line', transfer('702'), transfer('702'), 1],
  ['a transfer to another line', transfer('702'), transfer('703'), 0],
])('finds a pending payment when the next payment is for %s', (_, pending, next, found) => {
  // No time passes after the "warning", so nothing has been read yet. The payment counts as
  // pending all the same, as it would after reading.
  watchPayment({ orderId: 'PO-1', payment: pending, method: 'creditCard' })('warning');
  expect(pendingPaymentsLike(next)).toHaveLength(found);
});

test('a package that was bought on credit in place of another one counts as bought', () => {
  const borrowed = { offerId: { value: 'P-2' } };
  watchPayment({ payment: offer('P-1'), method: 'emergencyLoan', borrowed })('unread');
  // The payment was begun for P-1 but the loan bought P-2, so a warning is due for both. P-3 shows
  // that other packages stay free.
  expect(['P-1', 'P-2', 'P-3'].map((id) => pendingPaymentsLike(offer(id)).length)).toEqual([1, 1, 0]);
});

test('does not warn about a payment whose outcome this browser tab will show', () => {
  const first = topUp();
  const end = watchPayment({ payment: first });
  // The payment itself and one made anew from it are left out while the watch lasts. An equal but
  // separate object, as in the next line, is treated as another payment and finds the record.
  expect([first, { ...first, madeFrom: first }].flatMap(pendingPaymentsLike)).toEqual([]);
  expect(pendingPaymentsLike(topUp())).toHaveLength(1);
  // Ending the watch is enough for the payment to be found again, even before the customer has
  // read the warning.
  end('warning');
  expect(pendingPaymentsLike(first)).toHaveLength(1);
});

/**
 * The rules ask only whether there are `actions`, so their content can stay empty.
 */
const actions = {} as NonNullable<PendingPayment['actions']>;
test.each<[what: string, method: PaymentMethodCode, more: { actions?: typeof actions }, pending: number]>([
  ['a bank may have paid it', 'Async_PSE', {}, 1],
  ['PayPal may have paid it', 'Async_Paypal', {}, 1],
  ['the wallet only allows it', 'Async_NorvoMoney', {}, 0],
  ['Nequi may have paid it', 'Async_Nequi', {}, 1],
  ['a payment accepted in Nequi is still to be confirmed', 'Async_Nequi', { actions }, 0],
])('keeps an order as pending only if it may be paid after its page was left: %s', async (_, method, more, pending) => {
  const started = { orderId: 'PO-1', payment: topUp(), method, ...more };
  // `eventOutside` decides whether leaving for the other page counts as "opened" or "sent". After
  // the warning is read, a sent payment is "underWay" and found, whereas an opened one stays
  // "opened" and is not.
  watchPayment(started, eventOutside(started))('warning');
  await read();
  expect(pendingPaymentsLike(topUp())).toHaveLength(pending);
});

test('a payment by QR code is pending for a day after the customer has saved or shared the code', () => {
  const end = watchPayment({ orderId: 'PO-1', payment: topUp(), method: 'qrPayment' }, 'opened');
  expect(pendingPaymentsLike(topUp())).toEqual([]);
  // Moves the order from "opened" to "underWay". Without it, reading the warning would change
  // nothing and the order would not be found.
  notePaymentEvent('PO-1', 'arranged');
  end('warning');
  expect(pendingPaymentsLike(topUp())).toHaveLength(1);
  // Sets the time of the record back by 25 hours, just beyond the day during which the code can be
  // paid.
  pendingPayments.set(pendingPayments.get()?.map((one) => ({ ...one, at: Date.now() - 25 * HOUR })));
  expect(pendingPaymentsLike(topUp())).toEqual([]);
});

// The third column tells how the later payment ends; `undefined` leaves its watch open. The last
// column tells whether the open order then counts as paid by that payment.
test.each<[other: string, payment: Payment, end: WatchEnd | undefined, isPaid: boolean]>([
  ['has succeeded', topUp(), 'success', true],
  ['is being processed', topUp(), 'warning', true],
  ['has no outcome yet', topUp(), undefined, true],
  ['was refused', topUp(), 'failed', false],
  ['was never sent', topUp(), 'undone', false],
  ['has paid for something else', topUp({ thirdPartyNumber: '702' }), 'success', false],
])('an order counts as paid otherwise if a later payment %s', async (_, other, end, isPaid) => {
  // Opens the order together with the ids of similar payments that were pending already, because
  // those are no sign that this order was paid in another way.
  const openOrder = () => {
    const earlier = pendingPaymentsLike(topUp()).map(({ id }) => id);
    watchPayment({ orderId: 'PO-1', payment: topUp(), method: 'Async_Nequi', actions, earlier }, 'opened');
  };
  // Pending before the order is opened, so it belongs to `earlier` and must not make the order
  // count as paid.
  watchPayment({ orderId: 'PO-0', payment: topUp(), method: 'Async_PSE' })('unread');
  openOrder();
  expect(isPaidOtherwise('PO-1')).toBe(false);
  const endOther = watchPayment({ payment: other });
  if (end) endOther(end);
  // A success has been read by now and its own record is gone, but the order must still count as
  // paid.
  await read();
  // The page of the order is reloaded.
  openOrder();
  expect(isPaidOtherwise('PO-1')).toBe(isPaid);
});

// Tests for storing pending payments

test('reads records of earlier versions', () => {
  const left = { user: 'ana', at: 1 };
  const stored = [
    { id: '1', ...left },
    { id: '2', ...left, isKnownUnderWay: true },
    { id: '3', ...left, unreadEnd: 'failed' },
  ];
  // Stores the raw entry without `pendingPayments.set`, so the old fields must be understood when
  // the list is read.
  localStorage.setItem('untoldPayments', JSON.stringify(stored));
  expect(pendingPayments.get()?.map(({ state }) => state)).toEqual(['unknown', 'underWay', 'failed']);
});

test.each([
  ['is returned once if the customer has just left the payment', Date.now(), '/status'],
  ['is not returned if the customer left the payment yesterday', Date.now() - 24 * HOUR, undefined],
  ['is returned once if an earlier version of the app stored it without a time', undefined, '/status'],
])('the link to an unconfirmed payment %s', async (_, at, link) => {
  pendingPayments.set([{ id: 'order', user: 'ana', state: 'opened', link: '/status', at }]);
  // Evaluated one after the other: the second call begins when the first has taken the link, and
  // must return nothing.
  expect([await takePaymentLink(), await takePaymentLink()]).toEqual([link, undefined]);
});

test('encrypts a record at the sign-out, so that only its customer can read it', async () => {
  watchPayment(order);
  const left = pendingPayments.get();
  await sealPendingPayments();
  // The numbers and the user are searched for with their quotes, as encrypted text might contain
  // the same characters by chance.
  expect(JSON.stringify(pendingPayments.get())).not.toMatch(/"(70\d|ana)"|top-up/);
  // Another customer's sign-in must leave the record unreadable without spoiling it: "ana" gets
  // back exactly what was stored.
  await unsealPendingPayments('bruno');
  expect(pendingPayments.get()).not.toEqual(left);
  await unsealPendingPayments('ana');
  expect(pendingPayments.get()).toEqual(left);
});

// The numbers tell by how much the phone's clock is wrong when the payment is made and when it is
// looked up. In the second row, the plain difference between the two clock readings is 20 days
// although no time has passed, and the payment must still be pending.
test.each([
  ['was ahead and is set right', 20 * 24 * HOUR, 0],
  ['was behind and is set right', -20 * 24 * HOUR, 0],
  ['was right and jumps ahead', 0, 24 * HOUR],
  ['was right and jumps back', 0, -24 * HOUR],
])('a payment stays pending for its time if the phone’s clock %s', (_, before, after) => {
  const rightTime = Date.now();
  // Stores the times of a token as strings. Those of the server follow the right time, from 5
  // minutes ago until 55 minutes ahead, whereas the local one contains the error of the phone's
  // clock.
  const receiveToken = (time: number, error: number) => {
    tokenServerRequestTime.set(String(time - 5 * 60_000));
    tokenExpiry.set(String(time + 55 * 60_000));
    tokenLocalRequestTime.set(String(time + error));
  };
  vi.setSystemTime(rightTime + before);
  receiveToken(rightTime, before);
  watchPayment({ payment: topUp() })('unread');
  vi.setSystemTime(rightTime + after);
  // Runs before a new token arrives, when the clock has already changed. It must not remove the
  // payment or spoil its time.
  forgetOldPayments();
  expect(pendingPaymentsLike(topUp())).toHaveLength(1);
  receiveToken(rightTime, after);
  expect(pendingPaymentsLike(topUp())).toHaveLength(1);
  // Two hours pass by the right time while the clock's error stays the same. This purchase has no
  // order, so it is no longer pending after that time.
  vi.setSystemTime(rightTime + 2 * HOUR + after);
  receiveToken(rightTime + 2 * HOUR, after);
  expect(pendingPaymentsLike(topUp())).toHaveLength(0);
});

test('a payment that was noted in the future counts as made now', () => {
  watchPayment(order)('unread');
  const noted = pendingPayment('PO-1');
  // Without a correction, the age would still be 73 − 1000 = −927 hours at the check below, and
  // the payment would stay pending for weeks.
  if (noted) setPendingPayment('PO-1', { ...noted, at: Date.now() + 1000 * HOUR });
  // Must run before the clock moves on, as the 73 hours are to be counted from this moment.
  forgetOldPayments();
  vi.setSystemTime(Date.now() + 73 * HOUR);
  expect(pendingPaymentsLike({ ...payment })).toEqual([]);
});

test('keeps changes that another browser tab makes during a sign-out', async () => {
  const end = watchPayment(order);
  // Not awaited, so that the changes below happen while the records are being encrypted. Writing
  // back the old list would restore PO-1 and lose PO-2.
  const sealing = sealPendingPayments();
  end('undone');
  watchPayment({ ...order, orderId: 'PO-2' });
  await sealing;
  expect(pendingPayments.get()?.map(({ id }) => id)).toEqual(['PO-2']);
});

test('returns the method of each order, or else the last one that the browser noted', () => {
  watchPayment(order);
  // Differs from the method of PO-1 on purpose: the record's own method has to win, and the note
  // serves only PO-2, which has no record.
  paymentTypeForDeeplink.set('Async_Daviplata');
  expect([methodOfOrder('PO-1'), methodOfOrder('PO-2')]).toEqual(['Async_Nequi', 'Async_Daviplata']);
});

/*
 * Checks how the record of a pending payment is made, merged, restored, found again and encrypted.
 * Most tests start a watch with `watchPayment`, end it through the function it returns, and then
 * look at the stored list directly or through `pendingPaymentsLike`. The records live in
 * `localStorage`, which is emptied before each test, and belong to the user whose id is set at
 * that moment. The set of watches is kept in memory and isn't emptied, so a watch that a test
 * leaves open outlives it.
 */
import { beforeEach, expect, test } from 'vitest';
import type { PaymentMethodCode } from '../names/payments';
import { type PendingPayment, paymentTypeForDeeplink, pendingPayments, userUUID } from '../storage/stored-keys';
import type { Payment } from './payment';
import { markAsPending, methodOfOrder, pendingPayment, watchPayment, takePaymentLink } from './pending-payments';
import { pendingPaymentsLike, stateOutside } from './pending-rules';
import { sealPendingPayments, unsealPendingPayments } from './sealed-pending-payments';

const payment = { paymentFlowName: 'recargas', selectedAccountNumber: '701', thirdPartyNumber: '702' } as const;
const order = { orderId: 'PO-1', payment, method: 'Async_Nequi' } as const;
const HOUR = 60 * 60_000;

beforeEach(() => {
  localStorage.clear();
  // Must be set before a payment is watched: the user's id goes into the record, and changes at
  // the end of a watch are made only while the same user is signed in.
  userUUID.set('ana');
});

test('one record contains what a page and its request know about an order, until the customer knows the outcome', () => {
  const endPage = watchPayment({ ...order, payerAccount: '703' });
  // After the return from an outside page, the app knows only some data of the payment.
  const endRequest = watchPayment({ orderId: 'PO-1', payment: { ...payment, thirdPartyNumber: undefined } });
  // The request passes no `thirdPartyNumber`, yet "702" stays, because the data of the existing
  // record is spread over that of the new watch. "703" comes from the page alone.
  const known = { user: 'ana', flow: 'recargas', account: '701', thirdPartyNumber: '702', payerAccount: '703' };
  expect(pendingPayments.get()).toEqual([expect.objectContaining({ id: 'PO-1', ...known })]);
  // The success deletes the record, so the page's later "warning" finds nothing to change. An
  // empty list is stored as `undefined`, not as `[]`.
  endRequest('success');
  endPage('warning');
  expect(pendingPayments.get()).toBeUndefined();
});

test('restores the record of a payment after an attempt to pay that had no effect', () => {
  const endPage = watchPayment({ ...order, link: '/status' });
  // Each watch remembers the record as it was when the watch began. "undone" puts that one back,
  // here with the link that the page stored.
  watchPayment(order)('undone');
  expect(pendingPayment('PO-1')?.link).toBe('/status');
  endPage('warning');
  // The new watch turns "underWay" into "unknown", and "undone" has to turn it back.
  watchPayment(order)('undone');
  expect(pendingPayment('PO-1')?.state).toBe('underWay');
  // There was no record of PO-2 before this watch, so going back to the earlier state means
  // deleting it.
  watchPayment({ ...order, orderId: 'PO-2' })('undone');
  expect(pendingPayment('PO-2')).toBeUndefined();
});

test('a payment that is being processed has the state "unknown" while the customer tries to pay it again', () => {
  watchPayment(order)('warning');
  expect(pendingPayment('PO-1')?.state).toBe('underWay');
  // A new watch sets the state last, over the one in the record: a payment that was known to be
  // under way may now be charged by the new attempt as well.
  const end = watchPayment(order);
  expect(pendingPayment('PO-1')?.state).toBe('unknown');
  end('failed');
  expect(pendingPayment('PO-1')).toBeUndefined();
});

test('keeps an outcome that arrives after a sign-out for its customer', () => {
  const end = watchPayment(order);
  userUUID.set('bruno');
  // The watch compares the current user with the one it began with. As they differ, the success
  // doesn't delete the record, and "ana" can still be told.
  end('success');
  expect(pendingPayment('PO-1')).toMatchObject({ user: 'ana' });
});

test('stores an outcome that arrives while the browser tab is hidden, until the tab is visible again', () => {
  const look = (hidden: boolean) => {
    // Defines the property on `document` itself, over the inherited one. It must be configurable,
    // so that it can be redefined by the second call and deleted at the end of the test.
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  };
  look(true);
  // While the page is hidden, the outcome is only written into the record as its state. Deleting
  // the record waits until the page is seen.
  watchPayment(order)('success');
  expect(pendingPayment('PO-1')).toMatchObject({ state: 'success' });
  look(false);
  expect(pendingPayment('PO-1')).toBeUndefined();
  Reflect.deleteProperty(document, 'hidden');
});

// Tests for finding pending payments

const pay = (more: object) => ({ selectedAccountNumber: '701', ...more }) as unknown as Payment;
const bill = (invoiceId: string) =>
  pay({ paymentFlowName: 'factura', purchaseOrderDetail: { invoiceId: { value: invoiceId } } });
const bills = (...mobile: string[]) => pay({ paymentFlowName: 'factura', invoices: { home: [], mobile } });
const offer = (id: string, more = {}) =>
  pay({ paymentFlowName: 'compras', packageInfo: { offerId: { value: id } }, ...more });
const topUp = (more = {}) => pay({ paymentFlowName: 'recargas', ...more });

// Columns: description, pending payment, next payment, number of matches. Payments match if they
// share a key: the bills F-1 and F-2 give "bill F-1" and "bill F-2", and the single bill F-2 gives
// "bill F-2", so one record is found. The entered amount is not part of a key.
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
])('finds a pending payment when the next payment is for %s', (_, pending, next, found) => {
  // "warning" ends the watch but keeps the record as "underWay", one of the two states that the
  // search accepts.
  watchPayment({ orderId: 'PO-1', payment: pending, method: 'creditCard' })('warning');
  expect(pendingPaymentsLike(next)).toHaveLength(found);
});

test('does not warn about a payment whose outcome this browser tab will show', () => {
  const first = topUp();
  const end = watchPayment({ payment: first });
  // A watch is recognised by the identity of its payment object, or of the one in `madeFrom`. That
  // is why the equal but new object from `topUp()` below does find the record.
  expect([first, { ...first, madeFrom: first }].flatMap(pendingPaymentsLike)).toEqual([]);
  expect(pendingPaymentsLike(topUp())).toHaveLength(1);
  end('warning');
  expect(pendingPaymentsLike(first)).toHaveLength(1);
});

/**
 * Only the presence of `actions` matters to these rules, so an empty object is enough.
 */
const actions = {} as NonNullable<PendingPayment['actions']>;
test.each<
  [what: string, method: PaymentMethodCode, more: { actions?: typeof actions; isBack?: boolean }, pending: number]
>([
  ['a bank may have paid it', 'Async_PSE', {}, 1],
  ['a bank may still decide after the return', 'Async_PSE', { isBack: true }, 1],
  ['PayPal may have paid it', 'Async_Paypal', {}, 1],
  ['PayPal has decided at the return', 'Async_Paypal', { isBack: true }, 0],
  ['the wallet only allows it', 'Async_NorvoMoney', {}, 0],
  ['Nequi may have paid it', 'Async_Nequi', {}, 1],
  ['a payment accepted in Nequi is still to be confirmed', 'Async_Nequi', { actions }, 0],
])(
  'keeps an order as pending only if it may be paid after its page was left: %s',
  (_, method, { isBack = false, ...more }, pending) => {
    const started = { orderId: 'PO-1', payment: topUp(), method, ...more };
    // Simulate a customer who opens the page of the bank or wallet and then leaves the payment. If `isBack` is true,
    // they return from that page first.
    watchPayment(started, stateOutside(started, false));
    // `stateOutside` also reads the state that the first watch left in the record, so the order of
    // the two calls matters. "warning" turns "unknown" into "underWay" but leaves "opened" as it
    // is, and the search ignores opened orders.
    watchPayment(started, stateOutside(started, isBack))('warning');
    expect(pendingPaymentsLike(topUp())).toHaveLength(pending);
  },
);

test('a payment by QR code is pending for a day after the customer has saved or shared the code', () => {
  const end = watchPayment({ orderId: 'PO-1', payment: topUp(), method: 'qrPayment' }, 'opened');
  expect(pendingPaymentsLike(topUp())).toEqual([]);
  // Has to come before the end of the watch: "warning" alone would leave the order "opened", and
  // it would not be found.
  markAsPending('PO-1');
  end('warning');
  expect(pendingPaymentsLike(topUp())).toHaveLength(1);
  // Makes the record 25 hours old, one hour more than the day for which the code can be paid.
  pendingPayments.set(pendingPayments.get()?.map((one) => ({ ...one, at: Date.now() - 25 * HOUR })));
  expect(pendingPaymentsLike(topUp())).toEqual([]);
});

// Tests for storing pending payments

test('reads records of earlier versions', () => {
  const left = { user: 'ana', at: 1 };
  const stored = [
    { id: '1', ...left },
    { id: '2', ...left, isKnownUnderWay: true },
    { id: '3', ...left, unreadEnd: 'failed' },
  ];
  // Writes the raw entry instead of calling `pendingPayments.set`, so that the old fields have to
  // be translated into a `state` when the list is read. A record with neither old field becomes
  // "unknown".
  localStorage.setItem('untoldPayments', JSON.stringify(stored));
  expect(pendingPayments.get()?.map(({ state }) => state)).toEqual(['unknown', 'underWay', 'failed']);
});

test.each([
  ['is returned once if the customer has just left the payment', Date.now(), '/status'],
  ['is not returned if the customer left the payment yesterday', Date.now() - 24 * HOUR, undefined],
  ['is returned once if an earlier version of the app stored it without a time', undefined, '/status'],
])('the link to an unconfirmed payment %s', async (_, at, link) => {
  pendingPayments.set([{ id: 'order', user: 'ana', state: 'opened', link: '/status', at }]);
  // The elements are evaluated in order, so the second call starts only after the first has
  // finished and used up the link.
  expect([await takePaymentLink(), await takePaymentLink()]).toEqual([link, undefined]);
});

test('encrypts a record at the sign-out, so that only its customer can read it', async () => {
  watchPayment(order);
  const left = pendingPayments.get();
  await sealPendingPayments();
  // Looks for account numbers and the user only in quotes, so that the same characters by chance
  // inside encrypted text don't fail the test. "top-up" is the beginning of a key in `things`.
  expect(JSON.stringify(pendingPayments.get())).not.toMatch(/"(70\d|ana)"|top-up/);
  await unsealPendingPayments('bruno');
  expect(pendingPayments.get()).not.toEqual(left);
  await unsealPendingPayments('ana');
  expect(pendingPayments.get()).toEqual(left);
});

test('keeps changes that another browser tab makes during a sign-out', async () => {
  const end = watchPayment(order);
  // Deliberately not awaited: the next two lines change the list while the encryption is still
  // running. If it wrote back the list it began with, PO-1 would return and PO-2 would be lost.
  const sealing = sealPendingPayments();
  end('success');
  watchPayment({ ...order, orderId: 'PO-2' });
  await sealing;
  expect(pendingPayments.get()?.map(({ id }) => id)).toEqual(['PO-2']);
});

test('returns the method of each order, or else the last one that the browser noted', () => {
  watchPayment(order);
  // The browser's note differs from the method of PO-1, which shows that the record comes first.
  // PO-2 has no record and falls back to the note.
  paymentTypeForDeeplink.set('Async_Daviplata');
  expect([methodOfOrder('PO-1'), methodOfOrder('PO-2')]).toEqual(['Async_Nequi', 'Async_Daviplata']);
});

/*
 * Stores records of pending payments, lets `PendingOrdersService` process them, and checks which
 * status requests it sends, which texts it shows and which records remain. The helper `start`
 * drives each run: it fills the storage, answers every status request alike, and moves the
 * simulated clock until `showOutcomes` has finished. The locks that `withLocks` simulates decide
 * whether an order is asked about at all and whether the request may close it.
 */
import type { TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { testApi } from '@core/api/testing/test-api';
import type { CountryCode } from '@core/names/countries';
import { DataService } from '@core/state/data.service';
import { cardWindowLock, lockOf } from '@core/payment/pending/pending-records';
import { type PendingPayment, pendingPayments, userUUID } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { webPlatform } from '@platform/web';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PendingOrdersService } from './pending-orders.service';

const DAY = 86_400_000;
/**
 * Base record that the tests spread and override. Its state is `unknown` because an undecided
 * outcome then still produces a message, whereas `underWay` would suppress it.
 */
const order = {
  id: 'PO-1',
  user: 'ana',
  at: Date.now(),
  state: 'unknown',
  flow: 'recargas',
  account: '701',
  method: 'creditCard',
} as const;
const showToast = vi.fn(async (_text: string) => undefined);

/**
 * Simulates the browser's locks, by which each browser tab marks the payments that it watches. Without an argument, the
 * browser doesn't support locks.
 */
const withLocks = (held?: readonly { name: string }[]) =>
  Object.defineProperty(navigator, 'locks', { value: held && { query: async () => ({ held }) }, configurable: true });

// Remove the simulated `navigator.locks`, because other test files run in the same browser window.
afterAll(() => Reflect.deleteProperty(navigator, 'locks'));

afterEach(() => vi.useRealTimers());
beforeEach(() => {
  vi.useFakeTimers();
  // An empty list means that the browser supports locks but no tab holds one. Requests may
  // therefore contain `force=true` unless a test changes the locks.
  withLocks([]);
  vi.clearAllMocks();
  localStorage.clear();
  userUUID.set('ana');
});

/**
 * Starts the service with stored payments. The back end answers each request for an outcome with `state`, or with this
 * HTTP status if `state` is a number.
 */
async function start(stored: readonly PendingPayment[], state: string | number, countryCode: CountryCode = 'PA') {
  // `showOutcomes` returns at once if nothing is stored, so the records must be in place before it
  // is called.
  pendingPayments.set(stored);
  TestBed.configureTestingModule({
    providers: [webPlatform, { provide: AlertsService, useValue: { showToast } }],
  });
  const { http } = testApi({ countryCode });
  const data = TestBed.inject(DataService);
  data.accountList.set([{ businessUnit: 'mobile', msisdn: '701', billingType: 'PRE' }]);
  // The selected account differs from the account in the records. Requests that still contain 701
  // show that the service takes the payer from the record.
  data.selectedAccount.set({ businessUnit: 'home', billingAccountId: '900' });
  const questions: string[] = [];
  const answer = (question: TestRequest): void => {
    questions.push(question.request.url.replace(/.*\/payment\//, ''));
    if (typeof state === 'number') question.flush({}, { status: state, statusText: 'No' });
    else question.flush({ data: { stateOrder: { value: state } } });
  };
  let isOver = false;
  // The promise isn't awaited here, because it can't resolve until the loop below answers the
  // requests and advances the clock.
  void TestBed.inject(PendingOrdersService)
    .showOutcomes((id) => id === 'led to')
    .then(() => (isOver = true));
  // Wait until the customer has read the messages. `waitFor` also moves the simulated clock on.
  const isRead = () => {
    // The service turns the account list into an observable through an effect. Without this tick
    // the list would not be emitted, and `endOf` would wait for it forever.
    TestBed.tick();
    // `match` removes the requests that it returns, so each is answered and recorded once, and it
    // accepts that there may be none yet.
    http.match(() => true).forEach(answer);
    expect(isOver).toBe(true);
  };
  await vi.waitFor(isRead, { timeout: 5000 });
  // Only the prefix of the first message is cut off. If several messages share a toast, the later
  // lines keep theirs.
  return { questions, told: showToast.mock.calls.map(([text]) => text.replace(/^.*?: text of /, '')) };
}

// The flow selects the path: `recargas` leads to `topups` and `factura` to `invoices`. A third
// party's number only changes `targetMsisdn`, so the payer stays 701 while the target becomes 702.
// `force=true` is what allows the back end to close the order.
test.each<[Partial<PendingPayment>, string]>([
  [
    { method: 'creditCard' },
    'mobile/topups/subscribers/701/purchaseorders/PO-1/status?targetMsisdn=701&attempt=1&force=true&_format=json',
  ],
  [
    { method: 'Async_Yappy' },
    'mobile/topups/subscribers/701/purchaseorders/PO-1/status?targetMsisdn=701&attempt=1&_format=json',
  ],
  [
    { method: 'qrPayment', flow: 'factura' },
    'mobile/invoices/subscribers/701/purchaseorders/PO-1/status?attempt=1&_format=json&paymentMethod=qr',
  ],
  [
    { method: 'qrPayment', thirdPartyNumber: '702' },
    'mobile/topups/subscribers/701/purchaseorders/PO-1/status?targetMsisdn=702&attempt=1&_format=json&paymentMethod=qr',
  ],
  [
    { method: 'norvoMoney' },
    'mobile/topups/subscribers/701/norvomoney/purchaseorders/PO-1/status?_format=json&attempt=1&force=true',
  ],
])('asks for the state of an order, and closes it only if no bank can still decide: %o', async (more, question) => {
  expect((await start([{ ...order, ...more }], 'PAYMENT_PENDING')).questions).toEqual([question]);
});

test.each([
  ['closed', [], true],
  ['open', [{ name: cardWindowLock }], false],
])(
  'a question for the outcome closes an order only after the card processor’s window has closed: %s',
  async (_, held, closes) => {
    // Replaces the empty list from `beforeEach`. While the card window's lock is held,
    // `isSettledHere` must not allow the order to be closed.
    withLocks(held);
    const { questions } = await start([{ ...order, method: 'bancardAsync' }], 'PAYMENT_PENDING', 'PY');
    expect(questions.map((question) => question.includes('force=true'))).toEqual([closes]);
  },
);

test('ignores orders that other browser tabs watch, and lets the back end close none if that is unknown', async () => {
  // This lock marks PO-1 as watched by another tab, so `unwatchedPayments` leaves it out and
  // nothing is asked.
  withLocks([{ name: lockOf('PO-1') }]);
  expect((await start([order], 'PAYMENT_PENDING')).questions).toEqual([]);
  TestBed.resetTestingModule();
  // Without locks the service can't tell whether another tab is still paying the order. It asks
  // nevertheless, but without `force`, even for a card order that would otherwise get it.
  withLocks();
  expect((await start([order], 'PAYMENT_PENDING')).questions).toEqual([expect.not.stringContaining('force')]);
});

test.each([
  ['FULFILLMENT_COMPLETE', 'SUMMARY.PRIMARYSUCCESSTITLE2'],
  ['PAYMENT_NON_COMPLETE', 'SUMMARY.PRIMARYFAILTITLE2'],
])('tells an outcome once: %s', async (state, text) => {
  // `underWay` silences only a repeated "in progress" message; a final outcome is still told. Once
  // it has been read, the record is gone, so the next start can't tell it again.
  expect((await start([{ ...order, state: 'underWay' }], state)).told).toEqual([text]);
  expect(pendingPayments.get()).toBeUndefined();
});

test.each([
  ['Async_Nequi', 'SUMMARY.PRIMARYSUCCESSTITLE2'],
  ['creditCard', 'SUMMARY.PRIMARYSUCCESSTITLE2'],
  ['norvoMoney', 'SUMMARY.PRIMARYWARNINGTITLE2'],
] as const)(
  'reads the states of orders in Colombia like the page that follows the payment: %s',
  async (method, text) => {
    // The same state is final for some methods only: `PAYMENT_COMPLETE` counts as success for
    // `Async_Nequi` and `creditCard`, but leaves `norvoMoney` in progress.
    expect((await start([{ ...order, method }], 'PAYMENT_COMPLETE', 'CO')).told).toEqual([text]);
  },
);

test('shows an outcome that arrived while the browser tab was hidden, without asking the back end again', async () => {
  // The record has neither account nor method. It needs none, because `endOf` returns a stored
  // `success` before it builds an order.
  const left = { id: 'at once', user: 'ana', at: Date.now(), flow: 'recargas', state: 'success' } as const;
  expect(await start([left], 0)).toEqual({ questions: [], told: ['SUMMARY.PRIMARYSUCCESSTITLE2'] });
  expect(pendingPayments.get()).toBeUndefined();
});

// Both cases end as `warning`, but the text depends on whether the back end gave an answer, so the
// status 500 leads to a different message.
test.each([
  ['PAYMENT_PENDING', 'SUMMARY.PRIMARYWARNINGTITLE2'],
  [500, 'SUMMARY.SECONDARYWARNINGTITLE2'],
])('says once that an order is undecided, and requests its state again at the next start: %s', async (state, text) => {
  expect((await start([order], state)).told).toEqual([text]);
  TestBed.resetTestingModule();
  vi.clearAllMocks();
  // Starts again with the records that the first run left. Reading the message changed the state
  // to `underWay`, so the order is asked about once more but no toast appears. The mocks were
  // cleared above so that the first toast isn't counted again.
  const again = await start(pendingPayments.get() ?? [], state);
  expect([again.questions.length, again.told]).toEqual([1, []]);
});

// An order in the state `opened` gives a message only on success. A failure removes its record
// silently, and an undecided one stays stored for the next start.
test.each([
  ['is paid', 'FULFILLMENT_COMPLETE', ['SUMMARY.PRIMARYSUCCESSTITLE2'], 0],
  ['was never paid', 'PAYMENT_NON_COMPLETE', [], 0],
  ['isn’t paid yet', 'PAYMENT_PENDING', [], 1],
])(
  'if the app itself sent no payment for an order, shows no message before the order is paid; this order %s',
  async (_, state, told, left) => {
    const opened = { ...order, method: 'Async_Paypal', state: 'opened' } as const;
    expect((await start([opened], state)).told).toEqual(told);
    expect(pendingPayments.get() ?? []).toHaveLength(left);
  },
);

test('does not ask for the state of an order that only a press in the app can pay', async () => {
  // `canBePaidOutside` rejects this method, so `endOf` returns `warning` without a request, and
  // `messageOf` shows nothing for an opened order.
  const opened = { ...order, method: 'Async_NorvoMoney', state: 'opened' } as const;
  expect(await start([opened], 0)).toEqual({ questions: [], told: [] });
});

test('says that the outcome is unknown if the back end can’t tell it, and tells other users nothing', async () => {
  // The first two records lack an account and a method, and account 799 isn't in the list, so
  // these three become `warning` without a request. `led to` is skipped by the callback in
  // `start`, and the last two belong to another user.
  const left = [
    { id: 'at once', user: 'ana', state: 'unknown', at: Date.now(), flow: 'compras' },
    { id: 'of an earlier version', user: 'ana', state: 'unknown', link: '/status/mobile/topups/subscribers/701/po/7' },
    { ...order, id: 'of an account that is gone', account: '799' },
    { ...order, id: 'led to' },
    { ...order, id: 'recent', user: 'bruno' },
    { ...order, id: 'old', user: 'bruno', at: Date.now() - 4 * DAY },
  ] as const;
  const { questions, told } = await start(left, 'PAYMENT_PENDING');
  expect([questions, told]).toEqual([[], [expect.stringContaining('SUMMARY.SECONDARYWARNINGTITLE1')]]);
  // One toast contains all messages, one per line: three for the three undecided payments of this
  // user.
  expect(told[0].split('\n')).toHaveLength(3);
  // Old records are removed whoever they belong to; this one is four days old and another user's.
  expect(pendingPayments.get()?.map(({ id }) => id)).not.toContain('old');
});

/*
 * Runs the real `OrderProgressService` and `OrderPoller` against a fake back end, and checks which
 * requests they send and which outcome reaches the summary. `follow` sets up one country and one
 * fixed answer, and its `check` answers requests while it moves a fake clock, so polling takes no
 * real time. The mocks are shared, so their calls are cleared after each test.
 */
import type { TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { EngagementService } from '@core/analytics/engagement.service';
import { Unpaid } from '@core/api/paying-request';
import { testApi } from '@core/api/testing/test-api';
import type { CountryCode } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import type { TransactionProgress } from '@core/payment-flow/hand-overs';
import { webPlatform } from '@platform/web';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OrderPoller } from '../order/order-poller.service';
import { SummaryService } from '../order/summary.service';
import { OrderProgressService } from './order-progress.service';

/**
 * Resolves to true because the service returns the outcome only if the summary was shown. With
 * false, `check` would return undefined even for a final state.
 */
const show = vi.fn(async (_end: object) => true);
const callAppboyEvent = vi.fn();
const payer = { selectedAccountNumber: '50588001122' };
const bill = { paymentFlowName: 'factura', ...payer } as const;
const topUp = { paymentFlowName: 'recargas', ...payer } as const;

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
});

/**
 * Follows a payment. The back end answers each request for its state with `state`, or with this HTTP status if `state`
 * is a number.
 */
function follow(countryCode: CountryCode, given: Partial<TransactionProgress>, state: string | number) {
  TestBed.configureTestingModule({
    providers: [
      webPlatform,
      OrderPoller,
      OrderProgressService,
      { provide: SummaryService, useValue: { show } },
      { provide: EngagementService, useValue: { callAppboyEvent } },
    ],
  });
  const { http, tracking } = testApi({ countryCode });
  Object.assign(tracking, { callSegmentWithCommonProp: vi.fn() });
  const service = TestBed.inject(OrderProgressService);
  const asked: string[] = [];
  const answer = (question: TestRequest): void => {
    // Keeps the part of the query that the tests compare, for example `attempt=5&force=true`.
    asked.push(question.request.url.replace(/.*status\?/, '').replace('&_format=json', ''));
    if (typeof state === 'number') question.flush({}, { status: state, statusText: 'No' });
    else question.flush({ data: { stateOrder: { value: state } } });
  };
  const check = async (isPressed = false) => {
    // Not awaited yet, because the promise can settle only after the loop below has answered the
    // requests.
    const end = service.check({ payment: bill, purchaseOrderId: 'PO-1', method: 'Async_PSE', ...given }, isPressed);
    // Each of the 21 rounds answers the open requests, then gives the poller a second to send its
    // next one. A poll that lasts longer would leave `end` pending.
    for (let second = 0; second <= 20; second++) {
      http.match(() => true).forEach(answer);
      await vi.advanceTimersByTimeAsync(1000);
    }
    return end;
  };
  return { asked, check };
}
const outcome = () => show.mock.lastCall?.[0];

// The last column lists the requests of the automatic check. `force=true` marks the request that
// closes the order; with repeated requests, only the fifth carries it.
test.each<[CountryCode, PaymentMethodCode, string[]]>([
  ['CO', 'Async_PSE', ['attempt=1']],
  ['SV', 'Async_Paypal', ['attempt=1']],
  ['PA', 'Async_Yappy', ['attempt=1&force=true']],
  ['PA', 'Async_ClaveCard', ['attempt=1', 'attempt=2', 'attempt=3', 'attempt=4', 'attempt=5&force=true']],
  ['CO', 'Async_Daviplata', ['attempt=1', 'attempt=2', 'attempt=3', 'attempt=4', 'attempt=5&force=true']],
])(
  'in %s, asks for the state of a pending %s order, and then waits until the customer presses the button',
  async (country, method, first) => {
    const { asked, check } = follow(country, { method }, 'PAYMENT_PENDING');
    // The pressed check continues the count with one closing request: after five requests for
    // Daviplata, it sends `attempt=6&force=true`.
    expect([await check(), await check(true)]).toEqual([undefined, undefined]);
    expect(asked).toEqual([...first, `attempt=${first.length + 1}&force=true`]);
    expect(show).not.toHaveBeenCalled();
  },
);

test('names the paying line when it asks for the state of a purchase', async () => {
  const { asked, check } = follow('CO', { payment: topUp }, 'PAYMENT_PENDING');
  await check();
  expect(asked).toEqual(['targetMsisdn=50588001122&attempt=1']);
});

test.each<[CountryCode, string, string, boolean, string | undefined]>([
  ['CO', 'PAYMENT_COMPLETE', 'has succeeded', false, 'success'],
  ['CO', 'FULFILLMENT_NON_COMPLETE', 'has succeeded', false, 'success'],
  ['CO', 'FULFILLMENT_NON_COMPLETE', 'has failed if an earlier page has asked for it', true, 'failed'],
  ['CO', 'PAYMENT_COMPLETE', 'is still pending if an earlier page has asked for it', true, undefined],
  ['PA', 'FULFILLMENT_NON_COMPLETE', 'has failed', false, 'failed'],
])('in %s, an order with the state %s %s', async (country, state, _, isReopened, orderStatus) => {
  // The flag selects `finalStates.accountOrders` instead of the rules for method and country, so
  // the same state can lead to another outcome.
  const { check } = follow(country, { isTokenBoxBanColumbiaTokenisedCardPay: isReopened }, state);
  await check(true);
  // If `orderStatus` is undefined, so is the whole expression, which then requires that no summary
  // was opened.
  expect(outcome()).toEqual(orderStatus && expect.objectContaining({ orderStatus }));
});

test('if the order’s state can’t be loaded, opens a summary only for Nequi, whose page can’t ask again', async () => {
  const { check } = follow('CO', {}, 500);
  expect(await check()).toBeUndefined();
  // Angular refuses to configure a test module again once something has been injected from it, and
  // `follow` does so on each call.
  TestBed.resetTestingModule();
  expect(await follow('CO', { method: 'Async_Nequi' }, 500).check()).toBe('warning');
  expect(outcome()).toMatchObject({ orderStatus: 'warning' });
});

test('asks once for the state of a refused payment, and repeatedly if the answer to the payment was lost', async () => {
  const refused = new Unpaid({ status: 402, error: { message: 'El código no es correcto.' } });
  const daviplata = { method: 'Async_Daviplata', asyncDaviplataTransactionStatusFailed: refused } as const;
  const { asked, check } = follow('CO', daviplata, 500);
  // The refusal replaces Daviplata's usual five requests by one that closes the order. The payment
  // counts as failed although that request itself ends with 500.
  expect(await check()).toBe('failed');
  expect(asked).toEqual(['attempt=1&force=true']);
  expect(outcome()).toMatchObject({ orderStatus: 'failed', response: { message: 'El código no es correcto.' } });
  TestBed.resetTestingModule();
  // Status 0 means that no response arrived, so the usual requests start, without `force=true`.
  // The first answer is final and ends them.
  const lost = follow('CO', { ...daviplata, asyncDaviplataTransactionStatusFailed: { status: 0 } }, 'PAYMENT_COMPLETE');
  await lost.check();
  expect([lost.asked, outcome()]).toEqual([['attempt=1'], expect.objectContaining({ orderStatus: 'success' })]);
});

test('tells the engagement service the outcome of a bill once', async () => {
  await follow('PA', {}, 'FULFILLMENT_COMPLETE').check();
  // The filter drops the event that `check` sends when it starts.
  expect(callAppboyEvent.mock.calls.flat().filter((event) => event.includes('Invoice'))).toEqual([
    'Braze Invoice Payment Succeeded',
  ]);
});

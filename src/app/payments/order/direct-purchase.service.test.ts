/*
 * Checks what `DirectPurchaseService` sends for purchases made without an order, and how it reads
 * the answer. The tests start a purchase, catch its single request and answer it by hand. An
 * answer about the purchase resolves with an order status, an unclear one counts as "warning", and
 * a refusal rejects with `Unpaid`, which allows another try. The last group looks at the address
 * and body of the requests and sends no answer.
 */
import { TestBed } from '@angular/core/testing';
import { failureText } from '@core/api/failure-text';
import { Unpaid } from '@core/api/paying-request';
import { testApi } from '@core/api/testing/test-api';
import type { DirectVerification } from '@core/payment-flow/hand-overs';
import { describe, expect, test, vi } from 'vitest';
import { DirectPurchaseService } from './direct-purchase.service';
import { OrderReportsService } from './order-reports.service';

const purchase: DirectVerification = {
  by: 'line',
  payment: {
    paymentFlowName: 'compras',
    selectedAccountNumber: '50588001122',
    packageInfo: { offerId: { value: 'P1' } },
  },
  method: 'coreBalance',
  option: { paymentMethodName: 'coreBalance' },
  details: { data: { amount: { value: [{ amount: 5, currencyId: 'NIO' }] } } },
};

/**
 * Starts the purchase and returns its promise without awaiting it, because it can't settle before
 * the test flushes the request.
 */
function buy() {
  TestBed.configureTestingModule({
    providers: [{ provide: OrderReportsService, useValue: { updateMedalliaValues: vi.fn() } }],
  });
  const { http } = testApi();
  const end = TestBed.inject(DirectPurchaseService).buy(purchase);
  // `expectOne` throws unless exactly one request is open, so this also checks that `buy` has sent
  // its request by the time it returns.
  return { end, request: http.expectOne(() => true) };
}

test('sends the package and the price that were shown', () => {
  expect(buy().request.request.body).toEqual({
    packageId: 'P1',
    paymentAmount: 5,
    paymentCurrencyId: 'NIO',
    paymentMethodName: 'coreBalance',
  });
});

// The values here are wrapped in `data` when they are sent. An `error` object whose fields are all
// null doesn't count as a failure, so `value: true` still means success. Without a true or false
// result and without an error text, the outcome stays "warning".
test.each([
  ['success', { result: { value: true } }],
  ['failed', { result: { value: false } }],
  ['failed', { error: 'Sin saldo' }],
  ['failed', { success: false, message: 'Sin saldo' }],
  ['success', { result: { value: true }, error: { code: null, message: null } }],
  ['warning', { transactionId: 'T1' }],
  ['warning', { result: { value: null }, error: '' }],
])('returns "%s" after an answer with %o', async (orderStatus, data) => {
  const { end, request } = buy();
  request.flush({ data });
  expect(await end).toMatchObject({ orderStatus, response: data });
});

test('treats a purchase as still being processed after an empty answer', async () => {
  const { end, request } = buy();
  request.flush(null);
  expect(await end).toMatchObject({ orderStatus: 'warning' });
});

// Angular reports status 0 if no HTTP answer arrived, so the purchase may have gone through, just
// as after 500 or 504.
test.each([0, 500, 504])(
  'treats a purchase as still being processed after status %i, because another try might buy it twice',
  async (status) => {
    const { end, request } = buy();
    request.flush(null, { status, statusText: 'Error' });
    expect(await end).toMatchObject({ orderStatus: 'warning' });
  },
);

// These refusals stand at the top level of the body, not within `data`. That makes the promise
// reject, even with status 200, whereas the same `success: false` inside `data` resolves as
// "failed".
test.each<[string, object, number]>([
  ['with its own status', { message: 'Sin saldo' }, 422],
  ['in a successful answer', { success: false, message: 'Sin saldo' }, 200],
  ['as an error in a successful answer', { error: 'Sin saldo', data: null }, 200],
])('lets the user try again after a refusal %s', async (_, body, status) => {
  const { end, request } = buy();
  // Angular's test request demands a `statusText` with any status other than 200, and an empty one
  // is enough.
  request.flush(body, { status, statusText: '' });
  // Turns the rejection into a value. If the purchase resolved instead, its result would fail the
  // `instanceof` check below.
  const unpaid = await end.catch((failure) => failure);
  expect(unpaid).toBeInstanceOf(Unpaid);
  expect(failureText(unpaid.reason)).toBe('Sin saldo');
});

describe('requests of purchases without an order', () => {
  const another = { ...purchase.payment, thirdPartyNumber: '50577001122' };
  const topUp = { ...another, paymentFlowName: 'recargas', enteredAmount: 5 } as const;

  // The charges to a bill address the paying line as 88001122, without the leading 505, while the
  // printed card uses the whole 50588001122. The line that receives the purchase keeps its full
  // number in `targetMsisdn`.
  test.each<[string, (service: DirectPurchaseService) => Promise<unknown>, string, object]>([
    [
      'a package charged to the bill',
      (service) => service.buyWithCode({ ...purchase, payment: another, method: 'invoiceChargeSecurity' }, '123456'),
      '/subscribers/88001122/acquiredoffers?targetMsisdn=50577001122&_format=json',
      { packageId: 'P1', paymentAmount: 5, paymentMethodName: 'invoiceChargeSecurity', verificationCode: '123456' },
    ],
    [
      'a top-up charged to the bill',
      (service) => service.buyWithCode({ ...purchase, payment: topUp, method: 'invoiceChargeSecurity' }, '123456'),
      '/subscribers/88001122/acquiredoffers?targetMsisdn=50577001122&_format=json',
      { targetMsisdn: '50577001122', amount: [{ amount: 5, currencyId: 'NIO' }], verificationCode: '123456' },
    ],
    [
      'the code of a printed card',
      (service) => service.redeemScratchCard({ by: 'scratchCard', payment: topUp, barCodeInput: '0012345678' }),
      '/subscribers/50588001122/rechargeclaim?_format=json&targetMsisdn=50577001122',
      { code: '0012345678', transactionId: '0' },
    ],
  ])('contain what is bought, and for which line: %s', (_, send, path, body) => {
    TestBed.configureTestingModule({
      providers: [{ provide: OrderReportsService, useValue: { updateMedalliaValues: vi.fn() } }],
    });
    const { http } = testApi();
    // The promise is left pending on purpose, because the request is all that this test examines.
    void send(TestBed.inject(DirectPurchaseService));
    const { request } = http.expectOne(() => true);
    // Compares only the end of the address, so the test doesn't depend on the base that precedes
    // the path.
    expect(request.url.slice(-path.length)).toBe(path);
    expect(request.body).toMatchObject(body);
  });
});

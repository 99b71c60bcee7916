/*
 * Runs the bank payment service against a fake HTTP back end, with only the order reports
 * replaced. Each test starts a call without awaiting it, answers the requests it sends in their
 * order, and then checks the outcome or the data that was sent.
 */
import { TestBed } from '@angular/core/testing';
import { testApi } from '@core/api/testing/test-api';
import { progressHandOver } from '@core/payment-flow/hand-overs';
import { beforeEach, expect, test, vi } from 'vitest';
import { OrderReportsService } from '../order/order-reports.service';
import { BankPaymentService } from './bank-payment.service';

/**
 * The payment's own offer differs from the offer of the payment method, so that the expected
 * 'entry' in the bodies shows which one is sent.
 */
const offer = { offerId: { value: 'own' } };
const payment = { paymentFlowName: 'compras', selectedAccountNumber: '573001234567', packageInfo: offer } as const;
const option = { paymentMethodName: 'Async_Daviplata', offerId: 'entry' } as const;
const orderOf = (id: string) => ({ config: { params: { purchaseorderId: id } } });
const step = { originalPayment: payment, payment, option, order: orderOf('PO-1') };

let http: ReturnType<typeof testApi>['http'];
let service: BankPaymentService;
/**
 * Requests may leave only after asynchronous steps, so this retries until exactly one open request
 * has the given verb.
 */
const sent = (verb: string) => vi.waitFor(() => http.expectOne(({ method }) => method === verb));

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [{ provide: OrderReportsService, useValue: { checkoutStarted: vi.fn() } }],
  });
  ({ http } = testApi());
  service = TestBed.inject(BankPaymentService);
});

test.each([
  [200, {}],
  [504, { asyncDaviplataTransactionStatusFailed: { status: 504 } }],
])('opens the progress page after the code was answered with status %s: %o', async (status, failure) => {
  // Awaiting here would block the test, because the call ends only after the request below has
  // been answered.
  const end = service.pay(step, '123456');
  const request = await sent('PUT');
  expect(request.request.body).toEqual({ paymentMethod: 'Async_Daviplata', offerId: 'entry', code: '123456' });
  request.flush({}, { status, statusText: '' });
  // With status 200 nothing is added to the order's number. With 504 the outcome is unknown, so
  // the failure travels along to the progress page.
  const value = { purchaseOrderId: 'PO-1', ...failure };
  expect(await end).toMatchObject({ handOver: { kind: progressHandOver, value } });
  expect(await end).not.toHaveProperty('isUnpaid');
});

test('rejects a refused code, so that the user can type it again', async () => {
  const end = service.pay(step, '654321');
  // Status 402 counts as a refusal, so the call rejects instead of leading to the progress page.
  (await sent('PUT')).flush({ message: 'Código incorrecto' }, { status: 402, statusText: '' });
  await expect(end).rejects.toMatchObject({ reason: { error: { message: 'Código incorrecto' } } });
});

test('a new one-time code needs a new order, which gets the payer’s data and may have another amount', async () => {
  // The first request creates order PO-2, and the second sends the payer's data to that order
  // instead of PO-1.
  const renewed = service.orderAgain(step, { phone: '300' });
  const order = { ...orderOf('PO-2'), data: { amount: { value: 9 } } };
  (await sent('POST')).flush(order);
  const request = await sent('PUT');
  expect(request.request.url).toContain('/purchaseordersasync/PO-2?');
  expect(request.request.body).toMatchObject({ phone: '300', offerId: 'entry' });
  request.flush(null);
  // The new payment takes its cost of 9 from the new order and keeps the payment it was made from.
  expect(await renewed).toMatchObject({ order, payment: { cost: { value: 9 }, madeFrom: payment } });
});

test('a new order for a bill has the amount that the customer chose, without the previous order’s fee', async () => {
  const bill = {
    paymentFlowName: 'factura',
    selectedAccountNumber: '573001234567',
    enteredAmount: 225_000,
    segmentInvoiceAmount: 225_000,
    isPartialPayment: false,
    purchaseOrderDetail: {},
    config: {},
  } as const;
  // The current payment says 229,000 and the original one 225,000, and the new order has to use
  // the latter. The promise is dropped because the test ends with the first request, which stays
  // unanswered.
  void service.orderAgain({ ...step, originalPayment: bill, payment: { ...bill, enteredAmount: 229_000 } }, {});
  expect((await sent('POST')).request.body).toMatchObject({ amount: 225_000 });
});

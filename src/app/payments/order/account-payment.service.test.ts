/*
 * Checks how a payment from a bank or wallet account ends when the answer to its PUT is good,
 * refused or lost. Each test starts a payment with `confirm`, answers the open request by hand,
 * and then answers the GET questions about the order's state where the service asks them. The
 * outcome settles only after these answers, so a test must flush them before it awaits `end`.
 */
import { TestBed } from '@angular/core/testing';
import { testApi } from '@core/api/testing/test-api';
import type { PaymentMethodCode } from '@core/names/payments';
import { progressHandOver } from '@core/payment-flow/hand-overs';
import { expect, test, vi } from 'vitest';
import { type AccountPayment, AccountPaymentService } from './account-payment.service';
import { OrderPoller } from './order-poller.service';
import { OrderReportsService } from './order-reports.service';

function confirm(method: PaymentMethodCode, more: Partial<AccountPayment> = {}) {
  TestBed.configureTestingModule({
    providers: [
      AccountPaymentService,
      OrderPoller,
      { provide: OrderReportsService, useValue: { updateMedalliaValues: vi.fn() } },
    ],
  });
  const { http } = testApi();
  const payment = { paymentFlowName: 'recargas', selectedAccountNumber: '50588001122', enteredAmount: 5 } as const;
  const end = TestBed.inject(AccountPaymentService).confirm({
    payment,
    method,
    orderId: 'PO-1',
    use: 'stored',
    ...more,
  });
  // This `method` is the HTTP verb and hides the payment method of the outer function. `expectOne`
  // doesn't wait, so the PUT must already be open when `confirm` of the service returns its
  // promise.
  return { end, http, request: http.expectOne(({ method }) => method === 'PUT') };
}
/**
 * A first Nequi payment is handed over only if the answer has both `show` and `actions`. Without
 * either, the service would start to poll the order.
 */
const pending = { show: true, actions: { redirect: { url: 'nequi://' } } };
const question = ({ method }: { method: string }) => method === 'GET';

// The columns are the method, the answer to the PUT and the fields that the hand-over must
// contain. No answer here names an order, so the service falls back to PO-1.
test.each<[PaymentMethodCode, object, object]>([
  ['Async_Yappy', { data: { redirectUrl: { value: 'https://y' } } }, { redirectUrl: { value: 'https://y' } }],
  ['Async_Bancolombia', { data: { redirectUrl: { value: 'https://b' } } }, { redirectUrl: { value: 'https://b' } }],
  ['Async_Nequi', { config: { pending } }, { actions: pending.actions }],
])('leads from %s to the bank’s app or page', async (method, answer, handed) => {
  const { end, request } = confirm(method, { use: 'new' });
  request.flush(answer);
  const value = expect.objectContaining({ purchaseOrderId: 'PO-1', ...handed });
  // Only a Nequi order counts as unpaid when the bank's app opens, because the customer confirms it later with a button
  // in Kelda.
  const isUnpaid = method === 'Async_Nequi' || undefined;
  // `toEqual` ignores undefined properties, so a result without `isUnpaid` passes for Yappy and
  // Bancolombia.
  expect(await end).toEqual({ handOver: expect.objectContaining({ value }), isUnpaid });
});

test('follows a payment to the summary after the user has accepted it in Nequi’s app', async () => {
  const { end, http, request } = confirm('Async_Nequi', { use: 'accepted' });
  // A first confirmation would also contain the amount of 5. After the customer's consent it is
  // left out.
  expect(request.request.body).toEqual({ paymentMethod: 'Async_Nequi', isNative: true, confirmSubscription: true });
  // The answer still says that Nequi is waiting, but `accepted` makes the service poll instead of
  // handing over again. PO-2 replaces PO-1 in the questions.
  request.flush({ data: { purchaseOrderId: { value: 'PO-2' } }, config: { pending } });
  const status = await vi.waitFor(() => http.expectOne(question));
  expect(status.request.url).toContain('/purchaseorders/PO-2/status?attempt=1&_format=json&targetMsisdn=');
  status.flush({ data: { stateOrder: { value: 'FULFILLMENT_COMPLETE' } } });
  expect(await end).toMatchObject({ orderStatus: 'success' });
});

test('asks once for the state of a refused payment, except with Yappy, where the page shows the refusal', async () => {
  const refusal = [{ message: 'no' }, { status: 400, statusText: 'Refused' }] as const;
  const nequi = confirm('Async_Nequi');
  nequi.request.flush(...refusal);
  const status = await vi.waitFor(() => nequi.http.expectOne(question));
  // After a refusal even the first question has `force=true`, because the bank has nothing left to
  // decide.
  expect(status.request.url).toContain('attempt=1&_format=json&force=true');
  status.flush({ data: { stateOrder: { value: 'PAYMENT_NON_COMPLETE' } } });
  expect(await nequi.end).toMatchObject({ orderStatus: 'failed' });

  // The TestBed can't be configured again once a service was injected, and `confirm` configures it
  // on each call.
  TestBed.resetTestingModule();
  const yappy = confirm('Async_Yappy');
  yappy.request.flush(...refusal);
  await expect(yappy.end).rejects.toMatchObject({ reason: { status: 400 } });
});

test.each<[string, PaymentMethodCode, AccountPayment['use'], object]>([
  ['Nequi may be asking on the phone', 'Async_Nequi', 'stored', {}],
  ['Yappy may be asking on the phone', 'Async_Yappy', 'new', {}],
  ['Bancolombia may have paid', 'Async_Bancolombia', 'stored', { isTokenBoxBanColumbiaTokenisedCardPay: true }],
])('asks for the state of an order, but not to close it, after a lost answer: %s', async (_, method, use, handed) => {
  vi.useFakeTimers();
  const { end, http, request } = confirm(method, { use });
  request.error(new ProgressEvent('error'));
  // Each round answers the questions sent so far and then moves the clock by 4 seconds, 24 in all.
  // The state stays pending, so the poll runs out with a warning, which becomes a hand-over.
  for (let asked = 0; asked < 6; asked++) {
    for (const status of http.match(question)) {
      expect(status.request.url).not.toContain('force');
      status.flush({ data: { stateOrder: { value: 'PAYMENT_PENDING' } } });
    }
    await vi.advanceTimersByTimeAsync(4000);
  }
  const value = expect.objectContaining({ purchaseOrderId: 'PO-1', ...handed });
  expect(await end).toEqual({ handOver: expect.objectContaining({ kind: progressHandOver, value }) });
  vi.useRealTimers();
});

test.each(['Async_Nequi', 'Async_Bancolombia'] as const)(
  'lets the user send a new account again after a lost answer, as nothing was charged: %s',
  async (method) => {
    const { end, http, request } = confirm(method, { use: 'new' });
    // Status 0 stands for no answer. For a new account of these methods the service wraps it in
    // `Unpaid` and throws it, whereas Nequi with a stored account goes on to poll.
    request.error(new ProgressEvent('error'));
    await expect(end).rejects.toMatchObject({ reason: { status: 0 } });
    http.expectNone(question);
  },
);

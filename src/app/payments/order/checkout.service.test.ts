/*
 * Checks how `CheckoutService.pay` ends when the work that makes the payment rejects. `payWith`
 * builds the service with a stubbed overlay, summary and error handler, then pays with a given
 * method and failure. The method decides what an unclear error means: a card may have been
 * charged, so the summary opens, while `Async_Paypal` yields a refusal and leaves the summary
 * closed.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Unpaid } from '@core/api/paying-request';
import { testApi } from '@core/api/testing/test-api';
import type { PaymentMethodCode } from '@core/names/payments';
import { LoadingService } from '@core/ui/loading.service';
import { expect, test, vi } from 'vitest';
import { CheckoutService } from './checkout.service';
import { SummaryService } from './summary.service';

const payment = { paymentFlowName: 'recargas', selectedAccountNumber: '50588001122', enteredAmount: 5 } as const;
const show = vi.fn(async () => true);
const handleError = vi.fn();

function payWith(method: PaymentMethodCode, failure: unknown) {
  // `show` and `handleError` are shared by the whole file, so calls from an earlier case would
  // otherwise end up in the exact comparisons of `mock.calls`.
  vi.clearAllMocks();
  TestBed.configureTestingModule({
    providers: [
      CheckoutService,
      { provide: ErrorHandler, useValue: { handleError } },
      { provide: LoadingService, useValue: { during: (_: string, run: () => Promise<unknown>) => run() } },
      { provide: SummaryService, useValue: { show } },
    ],
  });
  testApi();
  return TestBed.inject(CheckoutService).pay({ payment: { ...payment }, method }, () => Promise.reject(failure));
}

test('shows the summary of a pending payment if the answer to a card payment is lost', async () => {
  // The error is no `Unpaid`, so `endOf` turns it into a "warning" end, and `true` from the
  // stubbed `show` becomes `isNextPageOpen`.
  expect(await payWith('creditCard', new Error('No answer'))).toEqual({ isNextPageOpen: true });
  expect(show).toHaveBeenCalledWith(expect.objectContaining({ orderStatus: 'warning' }));
});

const generalText = 'text of ERROR_MESSAGES.DEFAULT_ERROR_MSG';
const refused = { status: 422, error: { message: 'El precio cambió.' } };
const fault = new TypeError('x is null');
test.each([
  ['the text of the back end', new Unpaid(refused), { reason: refused, text: 'text of El precio cambió.' }],
  ['a translated text if the back end sends none', new Unpaid({ status: 500 }), { text: generalText }],
  ['a translated text after a fault of the app', fault, { reason: fault, text: generalText }],
  ['no refusal if the session ended before the payment was sent', new Unpaid(), undefined],
])('a payment that was not made returns %s', async (_, failure, refusal) => {
  const { isNextPageOpen, refusal: returned } = await payWith('Async_Paypal', failure);
  expect([isNextPageOpen, show.mock.calls]).toEqual([false, []]);
  expect(returned).toEqual(refusal && expect.objectContaining(refusal));
  // `endOf` wraps the `TypeError` in `Unpaid` without reporting it, and `pay` then reports the
  // reason, so the handler gets it once.
  expect(handleError.mock.calls).toEqual(failure === fault ? [[fault]] : []);
});

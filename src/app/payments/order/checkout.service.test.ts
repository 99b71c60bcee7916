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

function payWith(method: PaymentMethodCode, work: () => Promise<undefined>) {
  const show = vi.fn(async () => true);
  TestBed.configureTestingModule({
    providers: [
      CheckoutService,
      { provide: ErrorHandler, useValue: { handleError: vi.fn() } },
      { provide: LoadingService, useValue: { during: (_: string, run: () => Promise<unknown>) => run() } },
      { provide: SummaryService, useValue: { show } },
    ],
  });
  testApi();
  const paid = TestBed.inject(CheckoutService).pay({ payment: { ...payment }, method }, work);
  return { paid, show };
}

const lost = async () => {
  throw new Error('Nobody answered');
};

test('a card may have been charged though nobody answered: the customer reads that it is under way', async () => {
  const { paid, show } = payWith('creditCard', lost);
  expect(await paid).toBe(true);
  expect(show).toHaveBeenCalledWith(expect.objectContaining({ orderStatus: 'warning' }));
});

test('what only leads to where it is paid has paid nothing: the customer may press again', async () => {
  const { paid, show } = payWith('Async_Paypal', lost);
  await expect(paid).rejects.toBeInstanceOf(Unpaid);
  expect(show).not.toHaveBeenCalled();
});

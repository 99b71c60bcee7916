import { TestBed } from '@angular/core/testing';
import { PaymentRoutesService } from '@core/purchases/payment-routes.service';
import { type HandOver, NavigatorService } from '@core/ui/navigator.service';
import { expect, test, vi } from 'vitest';
import { SummaryService } from './summary.service';

test('of the card, the summary gets only where the receipt went and whether it was stored', async () => {
  const forward = vi.fn<(path: string, parcel: ReturnType<HandOver<object>['of']>) => Promise<boolean>>();
  TestBed.configureTestingModule({
    providers: [
      { provide: NavigatorService, useValue: { forward } },
      {
        provide: PaymentRoutesService,
        useValue: { getPaymentRoute: (flow: string, step: string) => `${flow}-${step}` },
      },
    ],
  });
  const payment = { paymentFlowName: 'recargas', selectedAccountNumber: '1' } as const;
  const card = {
    numberCard: '4111111111111111',
    cvv: '123',
    expirationMonth: '12',
    expirationYear: '2030',
    email: 'ana@kelda.test',
    createPaymentToken: true,
  };
  await TestBed.inject(SummaryService).show({ payment, method: 'creditCard', orderStatus: 'success', card });
  const [path, { value }] = forward.mock.calls[0];
  expect(path).toBe('recargas-summary');
  expect(value).toEqual({
    payment,
    method: 'creditCard',
    orderStatus: 'success',
    selectedCard: { email: 'ana@kelda.test', createPaymentToken: true },
  });
});

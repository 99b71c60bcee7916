/*
 * Checks what `SummaryService.show` hands to the summary, and what happens when the summary
 * doesn't open. Only the services around it are replaced, so a call runs through the real
 * `PaymentStepsService` and ends in the `forward` mock. The mocks are shared and only their
 * recorded calls are cleared between tests, so each test sets the result of `forward` before it
 * calls `show`.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { SETTINGS } from '@core/settings';
import { type HandOver, NavigatorService } from '@core/ui/navigator.service';
import { beforeEach, expect, test, vi } from 'vitest';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { AppReviewService } from './app-review.service';
import { SummaryService } from './summary.service';

/**
 * The typed parameters let the second test take the path and the handed-over value out of
 * `mock.calls`.
 */
const forward = vi.fn<(path: string, handOver: ReturnType<HandOver<object>['of']>) => Promise<boolean>>();
const backTo = vi.fn(async () => true);
const showOutcome = vi.fn();
const reviewApp = vi.fn();
const payment = { paymentFlowName: 'recargas', selectedAccountNumber: '1' } as const;

beforeEach(() => {
  vi.clearAllMocks();
  const routes = {
    getPaymentRoute: (flow: string, step: string) => `${flow}-${step}`,
    getStartRoute: () => '/compras',
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: AppReviewService, useValue: { reviewApp } },
      { provide: ErrorHandler, useValue: { handleError: () => undefined } },
      { provide: PaymentOutcomeService, useValue: { showOutcome } },
      { provide: NavigatorService, useValue: { forward, backTo } },
      { provide: PaymentRoutesService, useValue: routes },
      { provide: SETTINGS, useValue: { countryCode: 'PA' } },
    ],
  });
});

// The last column counts the returns to the start page. If `forward` resolves to false, another
// page is already open, so `open` leaves it alone. A rejection is caught there, and leads back
// once.
test.each([
  ['another page was opened meanwhile', () => Promise.resolve(false), 0],
  ['it can’t be created', () => Promise.reject(new TypeError()), 1],
])('tells the outcome of a paid order in a sentence if the summary can’t open: %s', async (_, open, ways) => {
  forward.mockImplementation(open);
  expect(await TestBed.inject(SummaryService).show({ payment, orderStatus: 'success' })).toBe(false);
  expect(showOutcome).toHaveBeenCalledExactlyOnceWith(payment, 'success');
  expect(backTo).toHaveBeenCalledTimes(ways);
});

test('hands on only the last digits of a card, the address for the receipt, and whether to store the card', async () => {
  forward.mockResolvedValue(true);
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
  // `toEqual` fails on an additional property with a value, so passing on `numberCard` or `cvv`
  // would break this test. `slice(-4)` leaves 1111 of 4111111111111111.
  expect(value).toEqual({
    payment,
    method: 'creditCard',
    orderStatus: 'success',
    selectedCard: { email: 'ana@kelda.test', createPaymentToken: true, lastDigits: '1111' },
  });
});

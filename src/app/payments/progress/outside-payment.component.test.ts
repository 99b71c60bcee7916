/*
 * Renders the page for payments made outside the app with different transactions, and checks which
 * way `ngOnInit` takes: open a page, ask for the outcome, or wait for the customer. `enter` uses a
 * fake browser, and returns whether the payment counts as sent and whether an error is shown. A
 * test that needs the browser to fail must arrange that before it calls `enter`.
 */
import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import type { TransactionProgress } from '@core/payment-flow/hand-overs';
import { SETTINGS } from '@core/settings';
import { AlertsService } from '@core/ui/alerts.service';
import { InAppBrowser } from '@platform/browsers';
import { webPlatform } from '@platform/web';
import { EMPTY, type Observable, defer } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { PayOnceService } from '../order/pay-once.service';
import { OrderProgressService } from './order-progress.service';
import { OutsidePaymentComponent } from './outside-payment.component';

const open = vi.fn((): { loadStart: Observable<string>; close: () => void } => ({
  loadStart: EMPTY,
  close: () => undefined,
}));
/**
 * The component provides its own `OrderProgressService`, so the spy sits on the prototype to reach
 * that instance. Undefined stands for a payment that is still being processed.
 */
const check = vi.spyOn(OrderProgressService.prototype, 'check').mockResolvedValue(undefined);

async function enter(more: Partial<TransactionProgress>) {
  // Clearing at the start lets a test read the calls after `enter`. A value queued with
  // `mockReturnValueOnce` survives it.
  vi.clearAllMocks();
  TestBed.configureTestingModule({
    providers: [
      webPlatform,
      provideRouter([]),
      provideLocationMocks(),
      provideTranslateService(),
      { provide: AlertsService, useValue: { showToast: vi.fn() } },
      { provide: InAppBrowser, useValue: { open } },
      { provide: SETTINGS, useValue: { countryCode: 'CO', isBrowserBuild: 'true' } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn(), callSegmentWithCommonProp: vi.fn() } },
    ],
  });
  const payment = { paymentFlowName: 'factura', selectedAccountNumber: '573001112233' } as const;
  const fixture = TestBed.createComponent(OutsidePaymentComponent);
  // `ngOnInit` reads this required input in the first change detection, so it must be set before
  // waiting for the fixture.
  fixture.componentRef.setInput('transaction', { payment, method: 'Async_PSE', purchaseOrderId: 'PO-1', ...more });
  await fixture.whenStable();
  return {
    wasSent: TestBed.inject(PayOnceService).wasSent(payment),
    isFailureTold: fixture.nativeElement.querySelector('kelda-alert').textContent.trim() !== '',
  };
}

test('replaces the app by the bank’s page, and marks the payment as sent', async () => {
  const entered = await enter({ redirectUrl: { value: 'https://bank.example/pay' } });
  expect(open).toHaveBeenCalledExactlyOnceWith(
    'https://bank.example/pay',
    expect.objectContaining({ target: '_self' }),
  );
  expect([entered, check.mock.calls]).toEqual([{ wasSent: true, isFailureTold: false }, []]);
});

test.each([
  ['no address', undefined],
  ['an address that would run as a script', { value: 'javascript:alert(1)' }],
])('shows an error and lets the customer pay again if there is no page to pay on: %s', async (_, redirectUrl) => {
  // Both cases end in `showRefusal`, which allows the payment again.
  expect(await enter({ redirectUrl })).toEqual({ wasSent: false, isFailureTold: true });
  expect(open).not.toHaveBeenCalled();
});

test.each<[string, Partial<TransactionProgress>, object]>([
  ['may pay again', { method: 'Async_PSE' }, { wasSent: false, isFailureTold: true }],
  ['may still be asked for consent by the bank', { method: 'Async_Yappy' }, { wasSent: true, isFailureTold: false }],
])('if the phone can’t open the bank’s app, its customer %s', async (_, given, expected) => {
  // The promise rejects only after `open` has returned. `showRefusal` then releases the PSE
  // payment, but for Yappy goes on to `waitForConsent`, which marks the payment as sent.
  open.mockReturnValueOnce({ loadStart: defer(() => Promise.reject(new Error('refused'))), close: () => undefined });
  expect(await enter({ ...given, redirectUrl: { value: 'banco://pago/1' } })).toEqual(expected);
});

test.each<[string, Partial<TransactionProgress>]>([
  ['the bank has sent the customer back', { isRequestFromDeeplink: true }],
  ['the code was typed in the app', { method: 'Async_Daviplata' }],
])('asks for the state of the order if there is no page to open: %s', async (_, given) => {
  // Without the deep link or the typed code, the missing address would count as a refusal and show
  // an error.
  expect((await enter(given)).isFailureTold).toBe(false);
  expect(check).toHaveBeenCalledTimes(1);
});

test.each<[string, Partial<TransactionProgress>]>([
  ['Yappy asks in its own app', { method: 'Async_Yappy', redirectUrl: { value: '' } }],
  ['Nequi asks on the phone', { method: 'Async_Nequi' }],
  [
    'all questions have been asked already',
    { method: 'Async_Bancolombia', isTokenBoxBanColumbiaTokenisedCardPay: true },
  ],
])('waits for the customer and marks the payment as sent if it needs no page: %s', async (_, given) => {
  expect(await enter(given)).toEqual({ wasSent: true, isFailureTold: false });
  // While waiting, the page may ask later through `checkQuietly`, at the earliest after 15 seconds
  // or when the tab's visibility changes.
  expect(check).not.toHaveBeenCalled();
});

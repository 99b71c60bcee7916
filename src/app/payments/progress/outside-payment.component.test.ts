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
const check = vi.spyOn(OrderProgressService.prototype, 'check').mockResolvedValue(undefined);

async function enter(more: Partial<TransactionProgress>) {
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
  fixture.componentRef.setInput('given', { payment, method: 'Async_PSE', purchaseOrderId: 'PO-1', ...more });
  await fixture.whenStable();
  return {
    wasSent: TestBed.inject(PayOnceService).wasSent(payment),
    isFailureTold: fixture.nativeElement.querySelector('kelda-alert').textContent.trim() !== '',
  };
}

test('the bank’s page takes the app’s place, and counts as sent', async () => {
  const entered = await enter({ redirectUrl: { value: 'https://bank.example/pay' } });
  expect(open).toHaveBeenCalledExactlyOnceWith(
    'https://bank.example/pay',
    expect.objectContaining({ target: '_self' }),
  );
  expect([entered, check.mock.calls]).toEqual([{ wasSent: true, isFailureTold: false }, []]);
});

test.each([
  ['none', undefined],
  ['one that would run as a script', { value: 'javascript:alert(1)' }],
])('without a page to pay on, the customer reads so and may pay again: %s', async (_, redirectUrl) => {
  expect(await enter({ redirectUrl })).toEqual({ wasSent: false, isFailureTold: true });
  expect(open).not.toHaveBeenCalled();
});

test.each<[string, Partial<TransactionProgress>, object]>([
  ['may pay again', { method: 'Async_PSE' }, { wasSent: false, isFailureTold: true }],
  ['may be asked by it all the same', { method: 'Async_Yappy' }, { wasSent: true, isFailureTold: false }],
])('a phone has nothing that opens the bank’s app: its customer %s', async (_, given, expected) => {
  open.mockReturnValueOnce({ loadStart: defer(() => Promise.reject(new Error('refused'))), close: () => undefined });
  expect(await enter({ ...given, redirectUrl: { value: 'banco://pago/1' } })).toEqual(expected);
});

test.each<[string, Partial<TransactionProgress>]>([
  ['the bank has sent the customer back', { isRequestFromDeeplink: true }],
  ['its code was typed in the app', { method: 'Async_Daviplata' }],
])('where there is no page to open any more, the status is asked for: %s', async (_, given) => {
  expect((await enter(given)).isFailureTold).toBe(false);
  expect(check).toHaveBeenCalledTimes(1);
});

test.each<[string, Partial<TransactionProgress>]>([
  ['Yappy asks in its own app', { method: 'Async_Yappy', redirectUrl: { value: '' } }],
  ['Nequi asks on the phone', { method: 'Async_Nequi' }],
  ['all was asked already', { method: 'Async_Bancolombia', isTokenBoxBanColumbiaTokenisedCardPay: true }],
])('what may be paid without a page waits for the customer, and counts as sent: %s', async (_, given) => {
  expect(await enter(given)).toEqual({ wasSent: true, isFailureTold: false });
  expect(check).not.toHaveBeenCalled();
});

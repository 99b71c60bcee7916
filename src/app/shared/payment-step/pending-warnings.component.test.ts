/*
 * Drives one component through the life of two payments for the same top-up, using the real
 * pending-payment store and stubs for alerts, loading and tracking. The first payment goes from
 * pending to successful to read; the second starts while the loading overlay is shown, so its
 * warning has to wait until the overlay is gone.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TrackingService } from '@core/analytics/tracking.service';
import { notePaymentEvent, watchPayment } from '@core/payment/pending/pending-payments';
import { userUUID } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, test } from 'vitest';
import { PendingWarningsComponent } from './pending-warnings.component';

test('warns about a pending payment until its outcome is read, but not about the payment being sent', async () => {
  localStorage.clear();
  userUUID.set('ana');
  const isLoading = signal(false);
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AlertsService, useValue: {} },
      { provide: LoadingService, useValue: { isLoading } },
      { provide: TrackingService, useValue: { segmentTrack: () => undefined } },
    ],
  });
  const topUp = { paymentFlowName: 'recargas', selectedAccountNumber: '701' } as const;
  const subject = { product: 'Recarga', cost: { value: 5, amount: 5, currency: 'PAB', text: 'B/. 5.00' } };
  const end = watchPayment({ orderId: 'PO-1', payment: topUp, method: 'creditCard', subject });
  const fixture = TestBed.createComponent(PendingWarningsComponent);
  // A copy is passed, so the warning can't depend on both sides sharing one payment object.
  fixture.componentRef.setInput('payment', { ...topUp });
  const read = async () => {
    await fixture.whenStable();
    return fixture.nativeElement.textContent.trim();
  };
  // No translations are loaded, so texts appear as their keys.
  expect(await read()).toBe('Recarga, B/. 5.00: SUMMARY.SECONDARYWARNINGTITLE2');
  // Success doesn't remove the warning: its text changes, and it stays until the 'read' event.
  end('success');
  expect(await read()).toContain('SUMMARY.PRIMARYSUCCESSTITLE2 Si pagas otra vez, se cobrará de nuevo.');
  notePaymentEvent('PO-1', 'read');
  expect(await read()).toBe('');
  // While this is true, the component keeps its former texts, here an empty list, so PO-2 stays
  // hidden.
  isLoading.set(true);
  expect(await read()).toBe('');
  watchPayment({ orderId: 'PO-2', payment: topUp, method: 'creditCard' });
  expect(await read()).toBe('');
  isLoading.set(false);
  expect(await read()).toContain('WARNING');
});

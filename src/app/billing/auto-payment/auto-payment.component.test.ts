/*
 * Renders the automatic payment widget with a given back-end answer and checks the labels of its
 * buttons, in order. The answers carry no button descriptions, so the labels come from the
 * widget's own defaults.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { RecurringPaymentsApiService } from '@core/api/recurring-payments-api.service';
import { BrowserService } from '@core/browser/browser.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import type { AutoPayment } from '@core/payment/auto-payment';
import { SetPasswordService } from '@core/session/set-password.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { expect, test, vi } from 'vitest';
import { AutoPaymentComponent } from './auto-payment.component';

// The three ways of saying that no card pays (empty data, `noData` and the code 404) must all lead
// to the invitation to register. Data that are null count as a failed load instead, so the button
// for another try appears.
test.each<[string, AutoPayment, string[]]>([
  ['a card pays', { data: { enrollmentId: { value: 'A-1' } }, config: null }, ['Eliminar', 'Cambiar tarjeta']],
  ['no card is registered', { data: {}, config: null }, ['AFILIARME Pago automático']],
  ['no card pays', { data: { noData: { value: 'empty' } }, config: null }, ['AFILIARME Pago automático']],
  ['the back end finds no enrolment', { code: 404 }, ['AFILIARME Pago automático']],
  [
    'the answer contains no data',
    { data: null, config: { title: { value: 'Pago automático', show: true } } },
    ['OFFLINE_SCREEN.BUTTON Pago automático'],
  ],
])('shows default buttons if %s and the back end describes no button', async (_, answer, buttons) => {
  // Empty objects are enough for these services, because the test only renders the widget and
  // presses nothing.
  const services = [
    AlertsService,
    BrowserService,
    LoadingService,
    PaymentRoutesService,
    PaymentStartService,
    SetPasswordService,
    TokensService,
  ];
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      ...services.map((provide) => ({ provide, useValue: {} })),
      { provide: RecurringPaymentsApiService, useValue: { getLastEnrollments: async () => answer } },
      { provide: SETTINGS, useValue: { countryCode: 'PA' } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
    ],
  });
  const fixture = TestBed.createComponent(AutoPaymentComponent);
  // Lets the promise of the fake API settle, so that the loaded state is what gets rendered.
  await new Promise((done) => setTimeout(done));
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  // Labels without a translation appear as their keys, such as `OFFLINE_SCREEN.BUTTON`.
  const labels = [...page.querySelectorAll('button, ion-button')].map(({ textContent }) => textContent.trim());
  expect(labels).toEqual(buttons);
});

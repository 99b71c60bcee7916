/*
 * Renders the summary component with stubbed services and checks its one button, its timed
 * sign-out and the payment method that it stores for the next purchase. Each test goes through
 * `show`, which hands a summary over by way of the stubbed navigator. The component does most of
 * its work in its constructor, so fake timers and an empty local storage must be in place before
 * `show` is called. The spies are shared by the tests and therefore cleared before each one.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { MenuService } from '@core/session/menu.service';
import { SessionState } from '@core/state/session-state';
import { SETTINGS } from '@core/settings';
import { lastSelectedPaymentMethod } from '@core/storage/stored-keys';
import { BackButtonService } from '@core/ui/back-button.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import type { PaymentSummary } from '../order/summary.service';
import { PaymentSummaryComponent } from './payment-summary.component';
import { ReturnToTabsService } from './return-to-tabs.service';
import { SummaryReportsService } from './summary-reports.service';

const doAuth0Logout = vi.fn();
const redirectToFactura = vi.fn();

/**
 * Spreads `summary` last, so that a case can replace the default status and method.
 * `show('recargas', { orderStatus: 'warning' })`, for instance, still pays by `creditCard`.
 */
function show(flow: string, summary: object = {}) {
  const given = { payment: { paymentFlowName: flow }, orderStatus: 'success', method: 'creditCard', ...summary };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode: 'PA' } },
      { provide: BackButtonService, useValue: {} },
      { provide: LayoutService, useValue: { isDesktop: () => false, isPlatformBrowser: () => false } },
      { provide: MenuService, useValue: { doAuth0Logout } },
      { provide: NavigatorService, useValue: { received: () => given as unknown as PaymentSummary } },
      { provide: PageService, useValue: {} },
      { provide: PaymentRoutesService, useValue: {} },
      { provide: ReturnToTabsService, useValue: { redirectToFactura } },
      { provide: SummaryReportsService, useValue: { report: () => undefined } },
    ],
  });
  const fixture = TestBed.createComponent(PaymentSummaryComponent);
  fixture.detectChanges();
  return fixture.nativeElement as HTMLElement;
}

const withActions = (actions: object) => ({ response: { config: { actions } } });

beforeEach(() => {
  vi.useFakeTimers();
  // The sign-out test counts exact calls, so calls from an earlier test must not add up.
  vi.clearAllMocks();
  localStorage.clear();
});
afterEach(() => vi.useRealTimers());

// The fourth column is the button's element id. No translations are loaded, so a default label
// appears as its key. An enrolment takes its label from `submit` instead of `home`; with neither
// present, it falls back to `SUMMARY.BACKTOTOP`.
test.each([
  ['a bill without any answer', 'factura', { orderStatus: 'warning' }, 'redirectToFactura', 'SUMMARY.BACKTOTOP'],
  [
    'a bill',
    'factura',
    withActions({ home: { show: true, label: 'Ver factura' } }),
    'redirectToFactura',
    'Ver factura',
  ],
  ['an enrolment without its own button', 'autopayment', withActions({}), 'redirectToFactura', 'SUMMARY.BACKTOTOP'],
  [
    'a payment that ends the session',
    'factura',
    withActions({ signout: { show: true } }),
    'signOutAfterPayment',
    'SUMMARY.SIGNOUT',
  ],
])('shows one button after %s', (_, flow, summary, id, label) => {
  const buttons = show(flow, summary).querySelectorAll('ion-button');
  expect(Array.from(buttons, (button) => [button.id, button.textContent?.trim()])).toEqual([[id, label]]);
});

test.each([
  ['the user', false, 1],
  ['nobody if the session has already ended', true, 0],
])('after the time that the back end has set, the summary signs out %s', async (_, hasEnded, times) => {
  show('factura', withActions({ signout: { show: true, timerDuration: { show: true, value: '30' } } }));
  // The value `'30'` is parsed as seconds and becomes a timer of 30,000 ms, so one millisecond
  // before that nothing may have happened.
  await vi.advanceTimersByTimeAsync(29_999);
  expect(doAuth0Logout).not.toHaveBeenCalled();
  // Ending the session completes the timer through `takeUntil`, so the last millisecond triggers
  // no second sign-out.
  if (hasEnded) TestBed.inject(SessionState).end();
  await vi.advanceTimersByTimeAsync(1);
  expect(doAuth0Logout).toHaveBeenCalledTimes(times);
});

test.each([
  ['recargas', 'success', 'creditCard', 'creditCard'],
  ['recargas', 'warning', 'creditCard', undefined],
  ['compras', 'success', 'coreBalance', undefined],
  ['autopayment', 'success', 'creditCard', 'Async_Bancolombia'],
])('after %s with %s by %s, offers %s first for the next purchase', (flow, orderStatus, method, next) => {
  // Starts with an older choice, so that the cases can tell clearing from leaving alone:
  // `recargas` with a warning overwrites it with undefined, whereas `autopayment` returns early
  // and keeps it.
  lastSelectedPaymentMethod.set('Async_Bancolombia');
  show(flow, { orderStatus, method });
  expect(lastSelectedPaymentMethod.get()).toBe(next);
});

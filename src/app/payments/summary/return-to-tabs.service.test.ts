/*
 * Checks which tab opens after a payment and which messages and events go with it. Stubs and
 * subscriptions write navigation, opened pages, alerts and data events into one shared `log`, so a
 * single comparison covers both what happened and in which order. The tabs, the selected account
 * and the event services are real, and the tabs must be filled before `redirectToFactura` looks
 * one up. Enrolment alerts arrive after that method has resolved, so tests that expect them wait
 * for the log.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { RecurringPaymentsApiService } from '@core/api/recurring-payments-api.service';
import { SurveyService } from '@core/analytics/survey.service';
import { BrowserService } from '@core/browser/browser.service';
import { CardProcessorService } from '@core/browser/card-processor.service';
import { DataEventsService } from '@core/events/data-events.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { AccountOffersService } from '@core/offers/account-offers.service';
import type { TemplateTab } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { TabsService } from '@core/tabs/tabs.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import type { PaymentSummary } from '../order/summary.service';
import { ReturnToTabsService } from './return-to-tabs.service';

/**
 * Builds a tab whose `pageType` ends up as the last part of the route, as in `/movil/consumos`.
 * Without component names the tab has no items and can only be found by its page type.
 */
const tab = (pageType: string, ...components: string[]): TemplateTab => ({
  pageType,
  items: components.map((component) => ({ componentType: 'NativeComponent', data: { component } })),
});

/**
 * Replaced by a new array before each test. The stubs and subscriptions read the variable when
 * they are called, so they write to the current array.
 */
let log: string[];

const getLastEnrollments = vi.fn();

beforeEach(() => {
  log = [];
  // Sets the default answer again, because a test below replaces it. It has an enrolment id but no
  // card number, so there is nothing to compare with the card that paid, and the success alert
  // follows.
  getLastEnrollments.mockResolvedValue({ data: { enrollmentId: { value: 'A-1' } } });
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      { provide: SETTINGS, useValue: { countryCode: 'PA', enablePrepaidSetting: 'true' } },
      { provide: AccountOffersService, useValue: { refresh: () => undefined, returnToOwnLine: () => undefined } },
      { provide: BrowserService, useValue: { openBrowser: async (address: string) => log.push(address) } },
      {
        provide: CardProcessorService,
        useValue: { banCardPayWithNewCardSuccessMsg: Object.assign(() => false, { set: () => undefined }) },
      },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: NavigatorService, useValue: { backTo: async (path: string) => log.push(path) } },
      { provide: SurveyService, useValue: { setMedaliaFormData: () => undefined } },
      { provide: TokensService, useValue: { isHEOTPUserLoggedIn: () => false } },
      { provide: RecurringPaymentsApiService, useValue: { getLastEnrollments } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn: '1', billingType: 'hybrid' });
  // The order matters: `consumos` has index 0, which is also the fallback when no tab matches.
  // `servicios` holds the component for renewed packages, and `saldos` is there to be chosen by
  // name.
  TestBed.inject(TabsService).templateApiData.set({
    data: [tab('consumos', 'InternetUsageComponent'), tab('servicios', 'AutopacksComponent'), tab('saldos')],
  });

  // Alerts are logged as type and message, for example `success
  // AUTOPAY.SUCCESS_ENROLLMENT_MESSAGE`. Events without an alert are skipped.
  TestBed.inject(EventEmitService).eventEmit$.subscribe(
    ({ alert }) => alert && log.push(`${alert.type} ${alert.message}`),
  );
  const dataEvents = TestBed.inject(DataEventsService);
  // Empty values are skipped, so that the log holds only events that carry data.
  dataEvents.getDataEvent('add_card').subscribe((value) => value && log.push(`add_card ${value}`));
  dataEvents
    .getDataEvent('add_card_for_auto_payment')
    .subscribe((event) => event && log.push(`enrolled ${event.message}`));
});

/**
 * Spreads `action` after the defaults, so a case adds the type and target of the button to a
 * visible one labelled `Ir`.
 */
const home = (action: object) => ({
  response: { config: { actions: { home: { show: true, label: 'Ir', ...action } } } },
});

// Each last column lists the whole log in order. For the bill with a stored card, `add_card` is
// sent before the navigation and the enrolment alert comes after it. The same bill with status
// `warning` gets no alert, because that needs a success. A link opens the outside page first and
// then tab 0, since only the type `button` can choose another tab.
test.each<[string, object, string[]]>([
  ['a paid bill', { flow: 'factura' }, ['/movil/consumos']],
  [
    'a bill that is still being processed',
    { flow: 'factura', orderStatus: 'warning', facturaEnableEnrollment: true },
    ['/movil/consumos'],
  ],
  ['a refused bill', { flow: 'factura', orderStatus: 'failed' }, ['/movil/consumos']],
  [
    'a bill whose card was stored and pays later ones',
    { flow: 'factura', facturaEnableEnrollment: true, selectedCard: { createPaymentToken: true } },
    ['add_card add_card', '/movil/consumos', 'success AUTOPAY.SUCCESS_ENROLLMENT_MESSAGE'],
  ],
  [
    'an enrolment',
    { flow: 'autopayment', response: { config: { message: { title: 'Activado' } } } },
    ['/movil/consumos', 'enrolled Activado'],
  ],
  ['a top-up', { flow: 'recargas' }, ['/movil/consumos']],
  ['a package', { flow: 'compras' }, ['/movil/consumos']],
  [
    'a package that names its tab',
    { flow: 'compras', ...home({ type: 'button', tabClass: 'saldos' }) },
    ['/movil/saldos'],
  ],
  [
    'a package that names a tab which the account does not have',
    { flow: 'compras', orderStatus: 'failed', ...home({ type: 'button', tabClass: 'premios' }) },
    ['/movil/consumos'],
  ],
  [
    'a package with a page outside the app',
    { flow: 'compras', orderStatus: 'failed', ...home({ type: 'link', externalUrl: 'https://x' }) },
    ['https://x', '/movil/consumos'],
  ],
  ['a payment that a bank still decides', { flow: 'factura', method: 'Async_PSE' }, ['/movil/consumos']],
])('leads back to the right tab after %s', async (_, { flow, ...summary }: { flow?: string }, expected) => {
  await TestBed.inject(ReturnToTabsService).redirectToFactura({
    payment: { paymentFlowName: flow },
    orderStatus: 'success',
    method: 'creditCard',
    ...summary,
  } as PaymentSummary);
  // The enrolment is looked up without being awaited by `redirectToFactura`, so its alert may
  // still be missing when that call resolves.
  await vi.waitFor(() => expect(log).toEqual(expected));
});

// The enrolled number is compared by its ending: `**** 4444` does not end with `1111` and gives a
// warning, whereas `**** 1111` gives the success message.
test.each([
  ['no card', { noData: { value: 'empty' } }, 'warning Pagaste tu factura, pero tu afiliación'],
  [
    'another card',
    { enrollmentId: { value: 'A-1' }, maskedCreditCardNumber: { value: '**** 4444' } },
    'warning Pagaste tu factura, pero las próximas todavía se cobran a otra tarjeta',
  ],
  [
    'this card',
    { enrollmentId: { value: 'A-1' }, maskedCreditCardNumber: { value: '**** 1111' } },
    'success AUTOPAY.SUCCESS_ENROLLMENT_MESSAGE',
  ],
])('shows whether the card that paid a bill will pay later ones, with %s enrolled', async (_, data, told) => {
  // Must come before the redirect, which asks for the enrolment.
  getLastEnrollments.mockResolvedValue({ data });
  await TestBed.inject(ReturnToTabsService).redirectToFactura({
    payment: { paymentFlowName: 'factura' } as PaymentSummary['payment'],
    orderStatus: 'success',
    method: 'creditCard',
    facturaEnableEnrollment: true,
    selectedCard: { lastDigits: '1111' },
  });
  // Looks only at the last entry, after the navigation, and for a part of it, since the first case
  // lists just the beginning of its message.
  await vi.waitFor(() => expect(log.at(-1)).toContain(told));
});

test('leads from a renewed package to the list of packages that renew themselves', async () => {
  // This flow is not `compras`, so the tab is found by component instead of by the back end's
  // button. A payment that renews itself looks for the packages component, which is in the second
  // tab, `servicios`.
  const payment = { paymentFlowName: 'autoPacks', selectedAccountNumber: '1', offerId: 1 } as const;
  await TestBed.inject(ReturnToTabsService).redirectToFactura({
    payment,
    orderStatus: 'success',
    method: 'creditCard',
  });
  // Needs no waiting, because the navigation is awaited and no enrolment was asked for.
  expect(log).toEqual(['/movil/servicios']);
});

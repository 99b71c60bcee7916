/*
 * Tests the invoice widget, and the page with all invoices, against a fake back end: real
 * components and services run, while HTTP, navigation and tracking are replaced. `beforeEach` sets
 * up the providers, then `show` creates a component and returns helpers that answer its request,
 * click and read the screen. The helpers wait for the screen to settle, so a test can check the
 * result straight after awaiting them. The settings object and the three mocks are shared by the
 * tests, so they are set again for each one.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { type Type, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import type { CountryCode } from '@core/names/countries';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { DataService } from '@core/state/data.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { BillFilesService } from '../bill-files.service';
import { InvoiceHistoryComponent } from '../invoice-history/invoice-history.component';
import { AccountStatementComponent } from './account-statement.component';

const shown = (text: string) => ({ value: text, formattedValue: text, show: true });
/**
 * An invoice whose list of files holds a null and a hidden entry before the one PDF that may be
 * shown, so the tests that use it also run the code on such gaps.
 */
const invoice = (id: string, month = '2026-01') => ({
  invoiceId: shown(id),
  billingPeriod: shown(`Periodo ${id}`),
  billingCycle: { value: { endDateTime: `${month}-28` } },
  downloadFile: [null, { show: false }, { show: true, extensionType: 'pdf', pathExt: 'pdf', buttonLabel: 'Ver' }],
});
const historyOf = (...ids: string[]) => ({ data: { invoiceList: ids.map((id) => invoice(id)) } });

const settings = { countryCode: 'PA' as CountryCode, unaraServerUrl: '', legacyServerUrl: '' };
const forward = vi.fn();
const received = vi.fn();
const tracked = vi.fn();

async function show<T>(component: Type<T>, countryCode: CountryCode = 'PA') {
  // The country must be set before the component is created, because the widget looks up its
  // country rule once, while it is constructed. The default also undoes the country that an
  // earlier test chose.
  settings.countryCode = countryCode;
  // The account's number becomes part of the request's address, which `answer` looks for.
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn: '507655' });
  const fixture = TestBed.createComponent(component);
  const page: HTMLElement = fixture.nativeElement;
  const http = TestBed.inject(HttpTestingController);
  const settle = async () => {
    // A timer runs after the promise callbacks that are already waiting, so the request has been
    // sent, or its answer handled, before the wait for rendering starts.
    await new Promise((done) => setTimeout(done));
    await fixture.whenStable();
  };
  await settle();
  return {
    page,
    http,
    settle,
    screen: fixture.componentInstance,
    async answer(body: object | null, status = 200) {
      http
        .expectOne(({ url }) => url.includes('/mobile/billing/subscribers/507655/'))
        .flush(body, { status, statusText: 's' });
      await settle();
    },
    async press(selector: string) {
      // A selector that matches nothing is ignored here, so a missing button shows up only in the
      // checks that follow.
      page.querySelector<HTMLElement>(selector)?.click();
      await settle();
    },
    periods: () => [...page.querySelectorAll('.period')].map(({ textContent }) => textContent),
  };
}

beforeEach(() => {
  // Resetting also drops return values, so `received` hands over no invoices unless the test
  // itself provides them.
  for (const mock of [forward, received, tracked]) mock.mockReset();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideTranslateService(),
      { provide: BillFilesService, useValue: {} },
      { provide: BrowserService, useValue: {} },
      { provide: LayoutService, useValue: { isDesktop: signal(false), isPlatformBrowser: () => true } },
      { provide: NavigatorService, useValue: { forward, received } },
      { provide: PaymentRoutesService, useValue: {} },
      { provide: SETTINGS, useValue: settings },
      { provide: TrackingService, useValue: { segmentTrack: tracked } },
    ],
  });
  vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/movil/facturacion');
});

test.each([null, {}, { data: null }, { data: '' }, { data: {}, error: { message: 'No' } }])(
  'an answer without invoices (%j) counts as a failure: the widget offers another try, and reports no loaded history',
  async (nothing) => {
    const { answer, periods, press } = await show(AccountStatementComponent);
    await answer(nothing);
    expect(tracked).not.toHaveBeenCalledWith('Billing History Loaded', expect.anything());
    // The next `answer` finds a request only if this click has started a new one, since the first
    // request has already been answered.
    await press('button');
    await answer(historyOf('1'));
    expect(periods()).toEqual(['Periodo 1']);
  },
);

// The first answer has a null list and no text of its own, so the default text appears. The last
// one must leave the page without any text.
test.each([
  ['no list', { data: { invoiceList: null } }, 'Aún no tienes facturas.'],
  ['a reason', { data: { noData: { value: 'no_access' } }, config: { message: 'Sin acceso' } }, 'Sin acceso'],
  ['the request to hide the widget', { data: { noData: { value: 'hide' } } }, ''],
])('shows an account without invoices whose answer contains %s', async (_, body, text) => {
  const { answer, page } = await show(AccountStatementComponent);
  await answer(body);
  expect(page.textContent?.trim()).toBe(text);
});

test('shows incomplete invoices, and no button without a label', async () => {
  const { answer, page, periods, press } = await show(AccountStatementComponent, 'GT');
  const hollow = { downloadUrl: { value: 'x' }, tertiaryAction: { value: 'x' }, hasPayment: null };
  await answer({ data: { invoiceList: [null, hollow, ''] }, config: { actions: { downloadUrl: { show: true } } } });
  // Of the three entries, null and the empty text are skipped. The hollow invoice stays and gets a
  // default name, as it has no billing period.
  expect(periods()).toEqual(['Factura']);
  await press('#onRecordClick0');
  const labels = [...page.querySelectorAll('button')].map(({ textContent }) => textContent?.trim());
  // The invoice's own heading is a button too, so it comes first. The last label is a bare
  // translation key, because the test loads no translations and the answer has no label for
  // `showDetail`.
  expect(labels).toEqual(['Factura', 'PDF', 'BILLINGHISTORY.ANOTHER_DOCUMENTS']);
});

test('opens one invoice at a time, and passes a long list to the page with all invoices', async () => {
  const { answer, page, periods, press } = await show(AccountStatementComponent);
  const history = historyOf('1', '2', '3', '4');
  await answer(history);
  expect(periods()).toHaveLength(3);
  await press('#onRecordClick0');
  await press('#onRecordClick2');
  // Only the third invoice's details are left, so opening it has closed the first.
  expect([...page.querySelectorAll('dd')].map(({ textContent }) => textContent)).toEqual(['3']);
  await press('.title button');
  // The page receives the whole answer with four invoices, not the three that the widget shows.
  expect(forward.mock.lastCall?.[1].value).toEqual({ invoices: history });
});

test('the page shows the invoices that the widget had loaded, until the customer pays something', async () => {
  received.mockReturnValue({ invoices: historyOf('1') });
  const { answer, http, periods, screen } = await show(InvoiceHistoryComponent);
  // Ionic calls this method when it opens a page. The test creates the component without Ionic's
  // navigation, so it makes the call itself.
  screen.ionViewWillEnter();
  http.expectNone(() => true);
  expect(periods()).toEqual(['Periodo 1']);

  // After a payment the invoices handed over no longer count: entering the page again sends a
  // request, whose answer replaces them.
  TestBed.inject(PurchaseStateService).markPaid();
  screen.ionViewWillEnter();
  await answer(historyOf('2'));
  expect(periods()).toEqual(['Periodo 2']);
});

test('choosing a first month after the last month changes both', async () => {
  const months = ['2026-03', '2026-01', '2026-02'].map((month) => invoice(month, month));
  received.mockReturnValue({ invoices: { data: { invoiceList: months } } });
  const { page, periods, settle } = await show(InvoiceHistoryComponent);
  const choose = async (id: string, month: string) => {
    const field = page.querySelector<HTMLSelectElement>(id);
    // Unlike `press`, this stops at once if the field is missing.
    if (!field) throw new Error(`No ${id}`);
    field.value = month;
    // Setting the value in code fires no event, so the component would not notice the choice
    // without this one.
    field.dispatchEvent(new Event('change'));
    await settle();
  };
  await choose('#hasta', '2026-02');
  expect(periods()).toEqual(['Periodo 2026-01', 'Periodo 2026-02']);
  // The range ended in February. A start in March would leave it empty, so the end moves to March
  // as well, and one invoice remains.
  await choose('#desde', '2026-03');
  expect(periods()).toEqual(['Periodo 2026-03']);
  expect(page.querySelector<HTMLSelectElement>('#hasta')?.value).toBe('2026-03');
});

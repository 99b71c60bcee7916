import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { OffersApiService } from '@core/api/offers-api.service';
import { DataEventsService } from '@core/events/data-events.service';
import type { CountryCode } from '@core/names/countries';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import type { AvailableOffers, OfferSection } from '@core/records/offers';
import { DataService } from '@core/state/data.service';
import { AccountOffersService } from '@core/offers/account-offers.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { MemoryStore } from '@core/session/testing/test-session';
import { SETTINGS } from '@core/settings';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { KeyValueStore } from '@platform/key-value-store';
import { LinkSharing } from '@platform/link-sharing';
import { RecargasComponent } from '../recargas/recargas.component';
import { RechargeTypeComponent } from './recharge-type.component';

@Component({ selector: 'kelda-recargas', template: 'TOP-UP CARD' })
class TopUpCard {}

const offer = (id: string, more = {}) => ({
  offerId: { value: id },
  offerName: { show: true, value: id, formattedValue: id },
  ...more,
});
const section = (name: string, ...labels: string[]): OfferSection => ({
  class: name,
  label: name.toUpperCase(),
  show: true,
  categories: labels.map((label) => ({ label, show: true, products: [offer(`${label} 1`), offer(`${label} 2`)] })),
});
const offers: AvailableOffers = {
  data: { sections: [section('internet', 'Day', 'Week', 'Month'), section('call', 'Minutes'), section('recharges')] },
};

const load = vi.fn<OffersApiService['getAvaliableOffersList']>();
const start = vi.fn<PaymentStartService['start']>();
const post = vi.fn();
const copy = vi.fn<LinkSharing['share']>();
const isDesktop = signal(false);
let store: MemoryStore;

beforeEach(() => {
  vi.resetAllMocks();
  load.mockResolvedValue(offers);
  isDesktop.set(false);
  store = new MemoryStore();
});

function prepare(countryCode: CountryCode = 'PA') {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode, enablePrepaidSetting: 'true' } },
      { provide: KeyValueStore, useValue: store },
      { provide: OffersApiService, useValue: { getAvaliableOffersList: load } },
      { provide: KeldaApiService, useValue: { appServer: '', postData: post } },
      { provide: PaymentStartService, useValue: { start } },
      { provide: LayoutService, useValue: { isDesktop } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: LinkSharing, useValue: { share: copy } },
      { provide: SurveyService, useValue: { set: vi.fn() } },
      {
        provide: TrackingService,
        useValue: {
          segmentTrack: vi.fn(),
          productListViewSegment: vi.fn(),
          purchasesJourney: vi.fn(),
          sendOwedProductList: vi.fn(),
        },
      },
    ],
  });
  TestBed.overrideComponent(RechargeTypeComponent, {
    remove: { imports: [RecargasComponent] },
    add: { imports: [TopUpCard] },
  });
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn: '50761110001' });
  return {
    accountOffers: TestBed.inject(AccountOffersService),
    purchase: TestBed.inject(PurchaseStateService),
    dataEvents: TestBed.inject(DataEventsService),
  };
}

async function open() {
  const fixture = TestBed.createComponent(RechargeTypeComponent);
  const page: HTMLElement = fixture.nativeElement;
  const settle = async () => {
    await fixture.whenStable();
    await new Promise((done) => setTimeout(done));
    await fixture.whenStable();
  };
  await settle();
  return {
    page,
    settle,
    tab: () => page.querySelector('[aria-current]')?.textContent,
    press: async (text: string) => {
      const button = [...page.querySelectorAll('button')].find(({ textContent }) => textContent.includes(text));
      if (!button) throw new Error(`No button "${text}" in: ${page.textContent}`);
      button.click();
      await settle();
    },
  };
}

test('shows offers that are already loaded, and requests new ones after they were discarded', async () => {
  load.mockResolvedValueOnce({ data: { sections: [section('gift', 'Old')] } });
  const { accountOffers } = prepare();
  await accountOffers.getAvailableOffers();
  load.mockClear();
  const first = await open();
  expect(first.tab()).toBe('GIFT');
  expect(load).not.toHaveBeenCalled();

  accountOffers.reset();
  expect((await open()).tab()).toBe('INTERNET');
  expect(load).toHaveBeenCalledOnce();
});

test.each([
  ['a failure', () => Promise.reject(new Error('500'))],
  ['an answer that contains an error', () => Promise.resolve({ error: 'x' } as AvailableOffers)],
])('the catalogue does not repeat its request by itself after %s, but offers another try', async (_, failed) => {
  load.mockImplementationOnce(failed);
  prepare();
  const { page, press, tab } = await open();
  expect(page.querySelector('[role=alert]')?.textContent).toBe('ERROR_MESSAGES.AVAILABLE_OFFERS');
  expect(load).toHaveBeenCalledOnce();
  await press('OFFLINE_SCREEN.BUTTON');
  expect(tab()).toBe('INTERNET');
  expect(page.querySelector('[role=alert]')).toBeNull();
});

test('opens the tab that was open last, or the first one if that no longer exists', async () => {
  const { dataEvents } = prepare();
  const { press, tab, settle } = await open();
  await press('CALL');
  expect((await open()).tab()).toBe('CALL');
  dataEvents.setDataEvent('setActiveFloatingTab', 'firstTab');
  await settle();
  expect(tab()).toBe('INTERNET');
});

test('names the open section by its label for analytics, before and after a tap on a tab', async () => {
  const { purchase } = prepare();
  const { press } = await open();
  expect(purchase.comprasTabName()).toBe('INTERNET');
  const named = vi.mocked(TestBed.inject(TrackingService).productListViewSegment);
  named.mockImplementation(() => expect(purchase.comprasTabName()).toBe('CALL'));
  await press('CALL');
  expect(named).toHaveBeenCalledOnce();
  expect(purchase.comprasTabName()).toBe('CALL');
});

test.each<[CountryCode, string, boolean]>([
  ['PA', 'recharges', true],
  ['CO', 'recargas', true],
  ['PA', 'recargas', false],
])('in %s, the section "%s" shows the top-up form only if top-ups have that name', async (country, name, isTopUp) => {
  load.mockResolvedValue({ data: { sections: [section(name)] } });
  prepare(country);
  const { page } = await open();
  expect(page.textContent.includes('TOP-UP CARD')).toBe(isTopUp);
});

test('shows the categories in two columns on wide screens, all open', async () => {
  isDesktop.set(true);
  prepare();
  const { page } = await open();
  const columns = [...page.querySelectorAll('.columns > div')];
  expect(columns.map((column) => [...column.querySelectorAll('[id^=title]')].map((title) => title.id))).toEqual([
    ['titleDay', 'titleMonth'],
    ['titleWeek'],
  ]);
  expect(page.querySelectorAll('[id^=buyPackage]').length).toBe(6);
});

test('a package is bought for the line that is shown', async () => {
  const { purchase } = prepare();
  const { page, press, settle } = await open();
  await press('Week 2');
  purchase.setOtherLine('50762220002');
  await settle();
  expect(page.querySelector('kelda-receiver strong')?.textContent).toBe('62220002');
  await press('Week 2');
  const common = { paymentFlowName: 'compras', selectedAccountNumber: '50761110001', productLabel: 'Week' };
  expect(start.mock.calls).toMatchObject([
    [{ ...common, thirdPartyNumber: undefined, packageInfo: offer('Week 2') }],
    [{ ...common, thirdPartyNumber: '50762220002' }],
  ]);
});

test('the catalogue shows the message about the line that gets the purchase, but not again at the next visit', async () => {
  const { accountOffers } = prepare();
  await accountOffers.getAvailableOffers();
  accountOffers.setNotice('Para 62220002');
  expect((await open()).page.querySelector('[role=alert]')?.textContent).toBe('Para 62220002');
  expect((await open()).page.querySelector('[role=alert]')).toBeNull();
});

const link = 'https://norvo.test/o';
test.each([
  ['copied', { link, message: { value: 'Copiado' } }, undefined, 'Copiado'],
  ['shown when it can’t be copied', { link }, new Error('refused'), `Comparte este enlace: ${link}`],
  ['replaced by a message if there is none', { message: { value: 'No se puede' } }, undefined, 'No se puede'],
])('when the user shares an offer, its link is %s', async (_, data, refusal, text) => {
  const category = { label: 'Day', products: [offer('x', { share: { show: true } })] };
  load.mockResolvedValue({
    data: { sections: [{ ...section('internet'), categories: [category] }] },
    config: { actions: { share: { label: 'SHARE' } } },
  });
  post.mockResolvedValue({ data });
  copy.mockImplementation(async (address) => {
    await address;
    if (refusal) throw refusal;
  });
  prepare();
  const { page, press } = await open();
  await press('SHARE');
  expect(post.mock.calls[0].slice(0, 2)).toEqual([
    '/api/v2.0/mobile/deeplinks/subscribers/50761110001/link?_format=json',
    { category: 'INTERNET', productId: 'x', type: 'packets' },
  ]);
  expect(page.querySelector('[role=alert]')?.textContent.trim()).toBe(text);
});

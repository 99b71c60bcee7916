/*
 * Drives the account switch with a real router and real tab and event services, while the back
 * end's template requests stay pending until a test answers them. That control over timing lets
 * the tests look at the state between selecting an account and receiving its template, and deliver
 * answers in the wrong order. The cases cover switching from any page, reloading the template
 * after a sign-in, and opening an account from the list. They check the address, the tabs, the
 * published widgets and the tracked events.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { describe, expect, test, vi } from 'vitest';
import { KeyValueStore } from '@platform/key-value-store';
import { EngagementService } from '../analytics/engagement.service';
import { SurveyService } from '../analytics/survey.service';
import { TrackingService } from '../analytics/tracking.service';
import { ConfigurationApiService } from '../api/configuration-api.service';
import { DataEventsService } from '../events/data-events.service';
import { EventEmitService } from '../events/event-emit.service';
import { EventsService } from '../events/events.service';
import { AccountOffersService } from '../offers/account-offers.service';
import type { TabTemplate, UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { MemoryStore } from '../session/testing/test-session';
import { SETTINGS } from '../settings';
import { TabsService } from '../tabs/tabs.service';
import { LoadingService } from '../ui/loading.service';
import { NavigatorService } from '../ui/navigator.service';
import { AccountSwitchService, type WantedTab } from './account-switch.service';

/**
 * Both accounts show the number 700, so a comparison by `displayId` would take them for the same
 * one. They differ in business unit and in the identifier they carry, `msisdn` or
 * `billingAccountId`.
 */
const line: UserAccount = { businessUnit: 'mobile', msisdn: '701', displayId: '700', billingType: 'prepaid' };
const home: UserAccount = { businessUnit: 'home', billingAccountId: '900', displayId: '700', billingType: 'home' };

/**
 * Builds a template with a single tab and no widgets, so the tab that opens is known from
 * `pageType` alone.
 */
const templateOf = (pageType: string): TabTemplate => ({ data: [{ pageType, items: [] }] });

/**
 * Stands in for each page, since the catch-all route accepts any address and the tests look only
 * at the address.
 */
@Component({ template: '' })
class Page {}

async function setUp(address = '/movil/consumos') {
  const store = new MemoryStore();
  /** Back end's answers to the requests for an account's template, in the order of the requests. */
  const templates: { answer(template: TabTemplate): void; fail(failure: unknown): void }[] = [];
  const track = vi.fn();
  const loading = { during: async (_: string, work: () => Promise<void>) => work() };
  const offers = { changeAccount: vi.fn(), getAvailableOffers: vi.fn(async () => undefined) };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: Page }]),
      { provide: KeyValueStore, useValue: store },
      { provide: SETTINGS, useValue: { countryCode: 'PA', enablePrepaidSetting: 'true' } },
      { provide: TrackingService, useValue: { segmentTrack: track } },
      { provide: EngagementService, useValue: { getUnviewedCardCount: vi.fn() } },
      { provide: SurveyService, useValue: { setMedaliaFormData: vi.fn() } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
      { provide: LoadingService, useValue: loading },
      { provide: AccountOffersService, useValue: offers },
      {
        provide: NavigatorService,
        // Angular calls the factory without arguments, as no `deps` are given, so the default
        // value fetches the router when the service is first created. Navigation then goes through
        // the real router, and `router.url` shows its result.
        useFactory: (router = TestBed.inject(Router)) => ({ root: (path: string) => router.navigateByUrl(path) }),
      },
      {
        provide: ConfigurationApiService,
        useValue: {
          // Keeps the two callbacks of each promise, so a request stays open until a test settles
          // it. The first request has place 0, the next one place 1.
          getAccountTemplatesDataFromApi: () => new Promise((answer, fail) => templates.push({ answer, fail })),
        },
      },
    ],
  });
  const router = TestBed.inject(Router);
  // The start page must be open before a switch begins, because the service derives the tab to
  // return to from the current address.
  await router.navigateByUrl(address);
  const data = TestBed.inject(DataService);
  const published: string[] = [];
  const events = TestBed.inject(EventsService);
  // Records the address at the moment of the event, which shows whether the old page was still
  // open when the event was published.
  events.subscribe('account_type', () => published.push(`account_type at ${router.url}`));
  // Injecting the switch service also runs its constructor, which subscribes to the events. Tests
  // that only publish an event depend on this, although they never use `accounts`.
  return {
    accounts: TestBed.inject(AccountSwitchService),
    tabs: TestBed.inject(TabsService),
    dataEvents: TestBed.inject(DataEventsService),
    // Reads the calls when asked, so events tracked after the setup are included.
    events: () => track.mock.calls.map(([event]) => event),
    // An answer for a request that has not been made is silently dropped, and a test awaiting that
    // request would hang. Answer only after the call that sends it.
    answer: (place: number, template: TabTemplate) => templates[place]?.answer(template),
    refuse: (place: number) => templates[place]?.fail({ status: 500, error: { message: 'Sin servicio' } }),
    router,
    data,
    store,
    offers,
    published,
  };
}

describe('switching the account', () => {
  test('leaves the page of the previous account at once, removes its widgets, and opens the first tab', async () => {
    const { accounts, tabs, dataEvents, answer, router, data, store, published } = await setUp('/movil/consumos/datos');
    data.selectedAccount.set(line);
    tabs.templateApiData.set(templateOf('consumos'));
    let widgets: unknown = templateOf('consumos');
    dataEvents.setDataEvent('templates_api_data', templateOf('consumos'));
    dataEvents.getDataEvent('templates_api_data').subscribe((template) => (widgets = template));

    // Not awaited, because the switch can't finish before the template is answered below. The old
    // widgets and tabs must already be gone at this point.
    const switched = accounts.switchTo(home);
    expect(widgets).toBeNull();
    expect(tabs.currentTab()).toEqual([]);
    // Leaving `/movil/consumos/datos` for its tab is an asynchronous navigation, and it must
    // happen while the template is still pending.
    await vi.waitFor(() => expect(router.url).toBe('/movil/consumos'));

    answer(0, templateOf('facturacion'));
    await switched;
    expect(router.url).toBe('/residencial/facturacion');
    expect(widgets).toEqual(templateOf('facturacion'));
    // The stored account is the completed one, in which the billing account 900 also appears as
    // `accountNumber`.
    expect(store.records.get('is_selected_account')).toEqual({ ...home, accountNumber: '900' });
    // The first event comes from selecting the account, the second after the page below the tab
    // has been left. A page that listens only from then on still gets the new account.
    expect(published).toEqual(['account_type at /movil/consumos/datos', 'account_type at /movil/consumos']);
  });

  test('ignores a template that arrives after the next switch', async () => {
    const { accounts, answer, router, tabs } = await setUp();
    const first = accounts.switchTo(line);
    const second = accounts.switchTo(home);
    // Answers the second request first. When the template for `line` arrives, `home` is selected,
    // so the late answer must change neither the address nor the tabs.
    answer(1, templateOf('servicios'));
    await second;
    answer(0, templateOf('saldos'));
    await first;
    expect(router.url).toBe('/residencial/servicios');
    expect(tabs.currentTab().map((tab) => tab.pageType)).toEqual(['servicios']);
  });

  test('shows why it failed, reports no success, and tries again at the next tap', async () => {
    const { accounts, answer, refuse, router, events } = await setUp();
    const alerts: unknown[] = [];
    TestBed.inject(EventEmitService).eventEmit$.subscribe((event) => alerts.push(event.alert));
    const switched = accounts.switchTo(line);
    refuse(0);
    await switched;
    expect(alerts).toEqual([{ message: 'Sin servicio', type: 'error', pageName: 'consumos' }]);
    // Success is tracked only after a tab has been shown, and the failed request never gets that
    // far.
    expect(events()).not.toContain('Services Details Loaded');

    // The same account is already selected, but a failed load leaves no template, so it doesn't
    // count as open and a new request goes out. That request has place 1.
    const again = accounts.switchTo(line);
    answer(1, templateOf('saldos'));
    await again;
    expect(router.url).toBe('/movil/saldos');
    expect(events()).toContain('Services Details Loaded');
  });

  // The first row changes only the displayed name, so the account is still the same one. The third
  // row is a different account, but maintenance stops the switch before anything is selected.
  test.each<[string, UserAccount, boolean]>([
    ['the open account itself', { ...line, displayId: 'renamed' }, false],
    ['a home account that shows the same number', home, true],
    ['an account under maintenance', { ...home, maintenanceMode: true }, false],
  ])('has an effect only if the account is another one that can be opened: %s', async (_, account, changes) => {
    const { accounts, data, tabs } = await setUp();
    data.selectedAccount.set(line);
    tabs.templateApiData.set(templateOf('consumos'));
    // The template is never answered here. That is enough, because selecting happens before the
    // switch first waits for something.
    void accounts.switchTo(account);
    // Compares object identity: a switch that was turned down leaves the very object `line` in
    // place.
    expect(data.selectedAccount() !== line).toBe(changes);
  });

  test('happens once for each event "changes_account_based_on_data"', async () => {
    const { dataEvents, data, answer, router } = await setUp('/movil/facturacion');
    // The subscriber resets the event to null before it switches. That second emission carries no
    // account and is ignored, so one event leads to one switch.
    dataEvents.setDataEvent('changes_account_based_on_data', [home, false]);
    // A partial match, because the selected account has fields added to those of `home`.
    expect(data.selectedAccount()).toMatchObject(home);
    answer(0, templateOf('servicios'));
    await vi.waitFor(() => expect(router.url).toBe('/residencial/servicios'));
  });
});

test('loads tabs and widgets again after a sign-in on the same page, which stays open', async () => {
  const { data, tabs, dataEvents, answer, router } = await setUp('/movil/consumos/datos');
  data.selectedAccount.set(line);
  tabs.setTemplate(templateOf('consumos'));
  let widgets: unknown;
  dataEvents.getDataEvent('templates_api_data').subscribe((template) => (widgets = template));

  // Nothing is returned to the publisher, so the test has to wait for the tabs to change.
  // Reloading sets the template without navigating, which keeps the page below the tab open.
  TestBed.inject(EventsService).publish('RELOAD_TAB', 'RELOAD_TAB');
  answer(0, templateOf('servicios'));
  await vi.waitFor(() => expect(tabs.currentTab().map((tab) => tab.pageType)).toEqual(['servicios']));
  expect(widgets).toEqual(templateOf('servicios'));
  expect(router.url).toBe('/movil/consumos/datos');
});

// Unlike `switchTo`, `open` stays on the current page until the template arrives, and hands a
// failure to its caller instead of showing an alert.
describe('opening an account from the list', () => {
  // The third row keeps the billing type `home` but has another business unit, which shows that
  // the business unit alone decides.
  test.each<[UserAccount, number]>([
    [line, 1],
    [home, 0],
    [{ ...home, businessUnit: 'convergent' }, 1],
  ])('loads the offers along with the template, except for a home account: %o', async (account, times) => {
    const { accounts, offers, answer, router } = await setUp('/mis-servicios');
    const opened = accounts.open(account);
    // Checked before the template is answered, because the offers must not wait for it.
    expect(offers.getAvailableOffers).toHaveBeenCalledTimes(times);
    answer(0, templateOf('Facturacion'));
    await opened;
    expect(router.url).toMatch(/^\/(movil|residencial)\/facturacion$/);
  });

  // If the wanted tab is missing, the first tab, `consumos`, opens and the result is false.
  // `BalanceComponent` is found through the widgets of the tab `Saldos`.
  test.each<[WantedTab, boolean, string]>([
    [{ tab: 'saldos' }, true, '/movil/saldos'],
    [{ component: 'BalanceComponent' }, true, '/movil/saldos'],
    [{ tab: 'facturacion' }, false, '/movil/consumos'],
    [{ component: 'BillingCardComponent' }, false, '/movil/consumos'],
  ])('on the tab %o returns %s and opens %s', async (wanted, isFound, address) => {
    const { accounts, answer, router } = await setUp('/mis-servicios');
    const balance = [{ data: { component: 'BalanceComponent' } }];
    const opened = accounts.open(line, wanted);
    answer(0, {
      data: ['Consumos', 'Saldos'].map((pageType) => ({ pageType, items: pageType === 'Saldos' ? balance : [] })),
    });
    expect(await opened).toBe(isFound);
    expect(router.url).toBe(address);
    // Another tab of the same account opens without a new request for the account's template.
    expect(await accounts.open(line, { tab: 'saldos' })).toBe(true);
    // A second request would have stayed unanswered, and the call above would never have finished.
    expect(router.url).toBe('/movil/saldos');
  });

  // A template without tabs arrives successfully, but there is nothing to open, so it has to
  // reject like a failed request.
  test.each([
    ['a failure', undefined],
    ['a template without tabs', { data: [] }],
  ])('rejects after %s', async (_, template) => {
    const { accounts, answer, refuse, router } = await setUp('/mis-servicios');
    const opened = accounts.open(line);
    if (template) answer(0, template);
    else refuse(0);
    // The reasons differ, the back end's failure in one case and an `Error` in the other, so only
    // the rejection itself is checked.
    await expect(opened).rejects.toBeDefined();
    expect(router.url).toBe('/mis-servicios');
  });
});

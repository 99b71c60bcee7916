/*
 * Tests when the tab bar is shown, which tab is selected, when a purchase for another line ends,
 * and when page views are reported. Every test goes through `open`, which puts an address, an
 * account and a template in place before it creates the shell. After that the tests change the
 * router, the events or the account and wait for the shell to settle. The mocks for page views and
 * offers are shared by all tests, so their calls are cleared before each one.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { beforeEach, expect, test, vi } from 'vitest';
import { EngagementService } from '@core/analytics/engagement.service';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { DataEventsService } from '@core/events/data-events.service';
import { EventsService } from '@core/events/events.service';
import type { CountryCode } from '@core/names/countries';
import { AccountOffersService } from '@core/offers/account-offers.service';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { SETTINGS } from '@core/settings';
import { TabsService } from '@core/tabs/tabs.service';
import { LayoutService } from '@core/ui/layout.service';
import { KeyValueStore } from '@platform/key-value-store';
import { MemoryStore } from '@core/session/testing/test-session';
import { TabBarComponent } from '@shared/tab-bar/tab-bar.component';
import { TabsRestoreService } from './tabs-restore.service';
import { TabsComponent } from './tabs.component';

const prepaid: UserAccount = { businessUnit: 'mobile', msisdn: '701', billingType: 'prepaid' };
const postpaid: UserAccount = { businessUnit: 'mobile', msisdn: '702', billingType: 'postpaid' };
const home: UserAccount = { businessUnit: 'home', billingAccountId: '900', billingType: 'home' };

@Component({ template: '' })
class Page {}

const getPlatform = () => 'web';
const pageView = vi.fn();
const offers = { returnToOwnLine: vi.fn() };
// Without this, calls from earlier tests would be counted in the exact comparisons of `pageView`
// and `returnToOwnLine`.
beforeEach(() => vi.clearAllMocks());

/**
 * Starts the shell at an address and returns it with the router and a function that reads the
 * buttons of the bar.
 */
async function open(path: string, account: UserAccount, countryCode: CountryCode = 'PA') {
  // The short template keeps only the condition and the bindings of the tab bar. The header and
  // the router outlet are left out, so the tests see the open page only through the router's
  // address.
  TestBed.overrideComponent(TabsComponent, {
    set: {
      imports: [TabBarComponent],
      template: `@if (isBarShown()) { <kelda-tab-bar [tabs]="tabs()" [selected]="openTab()" (choose)="selectTab($event)" /> }`,
    },
  });
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: Page }]),
      { provide: SETTINGS, useValue: { countryCode, isBrowserBuild: 'true' } },
      { provide: KeyValueStore, useValue: new MemoryStore() },
      { provide: LayoutService, useValue: { isDesktop: () => false, isPlatformBrowser: () => true, getPlatform } },
      { provide: EngagementService, useValue: { getUnviewedCardCount: vi.fn() } },
      { provide: SurveyService, useValue: { addQuorvelNPS_ScreenName: vi.fn(), removeScreenName: vi.fn() } },
      { provide: TrackingService, useValue: { setSegmentPageTracking: pageView } },
      { provide: AccountOffersService, useValue: offers },
      { provide: TabsRestoreService, useValue: { restore: vi.fn() } },
      {
        provide: NavController,
        useFactory: (router = TestBed.inject(Router)) => ({
          navigateForward: (to: string) => router.navigateByUrl(to),
        }),
      },
    ],
  });
  // All accounts get the same five tabs, so differences between the cases come from the address,
  // the account and the country.
  const template = { data: ['facturacion', 'saldos', 'consumos', 'compras', 'mas'].map((pageType) => ({ pageType })) };
  const router = TestBed.inject(Router);
  await router.navigateByUrl(path);
  TestBed.inject(DataService).selectedAccount.set(account);
  // `TabsRestoreService` is replaced and loads nothing, so the template is set here, and also sent
  // as a data event.
  TestBed.inject(TabsService).templateApiData.set(template);
  TestBed.inject(DataEventsService).setDataEvent('templates_api_data', template);
  const shell = TestBed.createComponent(TabsComponent);
  await shell.whenStable();
  // This is a function because the buttons come and go with the bar. A list read once would be out
  // of date after the next change.
  const tabs = () => [...shell.nativeElement.querySelectorAll('button')] as HTMLButtonElement[];
  return { shell, router, tabs };
}

// A name in the template isn't enough: `consumos` is in it, yet a home account gets no bar there.
// `/movil/consumos/datos` lies below a tab, and `/movil/Compras` differs from the tab `compras` by
// its capital letter.
test.each([
  ['/movil/consumos', prepaid, 'PA', true],
  ['/movil/saldos', prepaid, 'BO', true],
  ['/movil/facturacion', prepaid, 'BO', false],
  ['/residencial/facturacion', home, 'PA', true],
  ['/residencial/consumos', home, 'PA', false],
  ['/movil/consumos/datos', prepaid, 'PA', false],
  ['/movil/Compras', prepaid, 'PA', false],
] as const)('the tab bar on %s with the account %o in %s is shown: %s', async (path, account, country, isShown) => {
  const { tabs } = await open(path, account, country);
  expect(tabs().length > 0).toBe(isShown);
});

test('the tab bar is hidden while something covers the page', async () => {
  const { shell, router, tabs } = await open('/movil/consumos', postpaid);
  const events = TestBed.inject(EventsService);
  const seen: boolean[] = [];
  // Waits for the rendering before it notes whether there are buttons, so `seen` gets one entry
  // for each step.
  const look = async () => {
    await shell.whenStable();
    seen.push(tabs().length > 0);
  };
  events.publish('open_accounts', 'hide');
  await look();
  events.publish('open_accounts', 'show');
  await look();
  events.publish('toggle_tabbar', 'hide');
  await look();
  // No event uncovers the page this time. The cover from `toggle_tabbar` ends because the path has
  // changed, which gives the last `true`.
  await router.navigateByUrl('/movil/facturacion');
  await look();
  expect(seen).toEqual([false, true, false, true]);
});

test('the selected tab follows the address', async () => {
  const { shell, router, tabs } = await open('/movil/consumos', postpaid);
  await router.navigateByUrl('/movil/facturacion');
  await shell.whenStable();
  // The mark of the current tab may be set as a property or as an attribute, so both are read.
  // `facturacion` is the first tab of the template, and its button is `selectTab1`.
  expect(tabs().find((tab) => tab.ariaCurrent === 'page' || tab.getAttribute('aria-current'))?.id).toBe('selectTab1');
  expect(TestBed.inject(TabsService).pathUnderTab('pago-inicio')).toBe('/movil/facturacion/pago-inicio');
});

// The number is how often `returnToOwnLine` must be called. Both `Compras` with the page below it
// and the tab `compras` count as purchases pages, so moving between them keeps the purchase.
test.each([
  ['/movil/Compras/paquete-inicio', 0],
  ['/movil/compras', 0],
  ['/movil/consumos', 1],
  ['/mis-servicios', 1],
])('opening %s ends a purchase for another line only if that leaves the purchases pages', async (path, returns) => {
  const { shell, router } = await open('/movil/Compras', postpaid);
  await router.navigateByUrl(path);
  await shell.whenStable();
  expect(offers.returnToOwnLine).toHaveBeenCalledTimes(returns);
});

test('reports one page view for each account on a tab, and none for a tab that was only passed through', async () => {
  // Only the timeouts are simulated. Promises still run as usual, so `open` and the navigation can
  // be awaited.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    const { shell, router } = await open('/movil/consumos', postpaid);
    await router.navigateByUrl('/movil/facturacion');
    // Runs the pending effects before the clock moves. `consumos` was left before any simulated
    // time had passed, so it must not appear among the calls.
    TestBed.tick();
    vi.advanceTimersByTime(500);
    // The address stays the same, so only the change of account can cause the second report.
    TestBed.inject(DataService).selectedAccount.set(prepaid);
    TestBed.tick();
    vi.advanceTimersByTime(500);
    expect(pageView.mock.calls).toEqual([
      [postpaid, 'Billing', 'Balance', 'Billing'],
      [prepaid, 'Billing', 'Balance', 'Billing'],
    ]);
    shell.destroy();
  } finally {
    // Runs even if an expectation fails, because simulated timeouts would otherwise remain for the
    // tests that follow.
    vi.useRealTimers();
  }
});

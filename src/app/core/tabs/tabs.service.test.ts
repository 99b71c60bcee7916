import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { beforeEach, describe, expect, test } from 'vitest';
import { DataEventsService } from '../events/data-events.service';
import { EventsService } from '../events/events.service';
import type { TabTemplate, TemplateTab } from '../records/account';
import { DataService } from '../state/data.service';
import { SessionState } from '../state/session-state';
import { SETTINGS } from '../settings';
import { tabsArray } from '../storage/stored-keys';
import { TabsService } from './tabs.service';

@Component({ template: '' })
class AnyPage {}

const tab = (pageType: string, component?: string, slug?: string): TemplateTab => ({
  pageType,
  items: component ? [{ componentType: 'NativeComponent', data: { component, slug } }] : [],
});
const template: TabTemplate = {
  data: [
    tab('Consumos', 'InternetUsageComponent'),
    tab('saldos', 'HybridBalanceComponent', 'wallet'),
    tab('servicios'),
    tab('compras'),
    tab('mas'),
    tab('premium', 'PremiumServiceComponent'),
    tab('rewards'),
  ],
};

let tabs: TabsService;
let router: Router;
let published: string[];

function setUp(): void {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: AnyPage }]),
      { provide: SETTINGS, useValue: { countryCode: 'BO' } },
    ],
  });
  tabs = TestBed.inject(TabsService);
  router = TestBed.inject(Router);
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn: '70012345', billingType: 'PRE' });
  published = [];
  TestBed.inject(EventsService).subscribe('selected_tab_change', ({ tab }) => published.push(tab));
}

describe('tabs of a template', () => {
  beforeEach(() => setUp());

  test('are shown up to the fifth, and all of them are stored', async () => {
    await tabs.setTabListFromTemplateApi(template);
    expect(tabs.currentTab().map(({ pageType }) => pageType)).toEqual([
      'consumos',
      'saldos',
      'servicios',
      'compras',
      'mas',
    ]);
    expect(tabsArray.get()).toHaveLength(7);
    expect(tabsArray.get()?.[0]).toEqual({ tabName: 'consumos', tabComponentArray: ['InternetUsageComponent'] });
  });

  test('are found by widget and by address', async () => {
    await tabs.setTabListFromTemplateApi(template);
    expect(tabs.getTabByComponentName('HybridBalanceComponent')).toBe('movil/saldos');
    expect(tabs.getPathForComponentNamePage('HybridBalanceComponent')).toBe('/movil/saldos');
    expect(tabs.isTabPathExists('/movil/compras/paquete-inicio?a=1')).toBe(true);
    expect(tabs.isTabPathExists('/perfil/masivo')).toBe(false);
  });

  test('a link to a widget on a tab beyond the fifth leads to the first tab', async () => {
    await tabs.setTabListFromTemplateApi(template);
    expect(tabs.getTabByComponentName('PremiumServiceComponent')).toBe('movil/consumos');
    expect(tabs.getPathForComponentNamePage('PremiumServiceComponent')).toBe('');
    expect(tabs.getTabRoute(6)).toBe('movil/consumos');
  });

  test('are empty after a failed load', async () => {
    await tabs.setTabListFromTemplateApi(template);
    tabs.setTemplate(undefined);
    expect([tabs.getTabIndex('compras'), tabs.getTabIndexBasedOnComponentName('HybridBalanceComponent')]).toEqual([
      -1, -1,
    ]);
    expect(tabs.getTabRoute(0)).toBe('mis-servicios');
    expect(tabs.getPathForComponentNamePage('HybridBalanceComponent')).toBe('');
    expect(tabs.isTabPathExists('/movil/compras')).toBe(false);
    expect(tabsArray.get()).toEqual([]);
  });

  test('are removed at the end of the session', async () => {
    await tabs.setTabListFromTemplateApi(template, 'movil/saldos');
    await router.navigateByUrl('/perfil');
    expect([tabs.selectedTabNumber(), tabs.pathUnderTab('datos')]).toEqual([2, '/movil/saldos/datos']);
    TestBed.inject(SessionState).end();
    expect([tabs.currentTab(), tabs.selectedTabRoute(), tabs.selectedTab()]).toEqual([[], 'mis-servicios', '']);
  });
});

describe('the page that a template opens', () => {
  beforeEach(() => setUp());

  test.each([
    ['its first tab', undefined, '/movil/consumos'],
    ['the requested tab', 'movil/compras', '/movil/compras'],
  ])('is %s, and it replaces the previous page in the history', async (_, route, url) => {
    await router.navigateByUrl('/movil/saldos');
    const replaced: unknown[] = [];
    router.events.subscribe(() => replaced.push(router.currentNavigation()?.extras.replaceUrl));
    await tabs.setTabListFromTemplateApi(template, route);
    expect([router.url, replaced[0], published]).toEqual([url, true, [url.split('/')[2]]]);
  });

  test('stays open after a reload, and an event names its account', async () => {
    await router.navigateByUrl('/movil/saldos');
    tabs.restoreTabList(template);
    let number: string | null = null;
    TestBed.inject(DataEventsService)
      .getDataEvent('tab_reload')
      .subscribe((value) => (number = value));
    expect([router.url, number, published]).toEqual(['/movil/saldos', '70012345', ['saldos']]);
  });
});

test.each([
  ['/movil/saldos', 'movil/saldos'],
  ['/movil/saldos/datos?id=1', 'movil/saldos'],
  ['/movil/Compras/paquete-inicio', 'movil/compras'],
  ['/mis-servicios', 'movil/consumos'],
])('the address %s belongs to the tab %s', async (address, route) => {
  setUp();
  tabs.setTemplate(template);
  await router.navigateByUrl(address);
  expect(tabs.selectedTabRoute()).toBe(route);
});

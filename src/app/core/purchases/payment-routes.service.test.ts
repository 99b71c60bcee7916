/*
 * Checks which address a payment step or the purchases page gets, and what opening the purchases
 * leaves in the store. The account, the window's width and the selected tab are set through the
 * same services and signals that the routes service is given, and the result is read from the
 * router, the data service and a map in place of the store. The setup before each test puts all of
 * them back to a phone on the billing tab.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { KeyValueStore } from '@platform/key-value-store';
import { beforeEach, describe, expect, test } from 'vitest';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { SETTINGS } from '../settings';
import { TabsService } from '../tabs/tabs.service';
import { LayoutService } from '../ui/layout.service';
import { PaymentRoutesService } from './payment-routes.service';

@Component({ template: '' })
class AnyPage {}

const line: UserAccount = { businessUnit: 'mobile', msisdn: '70012345', billingType: 'POS' };
const home: UserAccount = { businessUnit: 'home', billingAccountId: 'B1' };

const isDesktop = signal(false);
let stored: Map<string, unknown>;
let routes: PaymentRoutesService;
let data: DataService;

// The store starts with 70099999, a number other than the line's own 70012345, so that a test can
// see whether it is kept. The services are injected last, because the testing module can't be
// configured any more once something has been injected.
beforeEach(() => {
  stored = new Map([['phoneNoForRecharge', '70099999']]);
  isDesktop.set(false);
  const store: Partial<KeyValueStore> = {
    set: async (key, value) => void stored.set(key, value),
    remove: async (key) => void stored.delete(key),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: AnyPage }]),
      { provide: SETTINGS, useValue: { countryCode: 'GT' } },
      { provide: LayoutService, useValue: { isDesktop } },
      { provide: KeyValueStore, useValue: store },
    ],
  });
  routes = TestBed.inject(PaymentRoutesService);
  data = TestBed.inject(DataService);
  TestBed.inject(TabsService).selectedTabRoute.set('residencial/facturacion');
});

// The account is a mobile line while the tab is a residential one: the first address follows the
// tab, not the account.
test('a payment step stands below the tab, or below the purchases page while that is open', () => {
  data.selectedAccount.set(line);
  expect(routes.getPaymentRoute('factura', 'cardStep')).toBe('/residencial/facturacion/pago-tarjeta');
  data.isModalPopUpOpen.set(true);
  expect(routes.getPaymentRoute('compras', 'choice')).toBe('/movil/Compras/paquete-inicio');
});

describe('opening the purchases', () => {
  // The addresses differ only in a capital: "Compras" lies over the tabs, "compras" is a tab. The
  // last case has a narrow window too, yet a home account still gets the tab.
  test.each<[string, UserAccount, boolean, string, boolean]>([
    ['a phone shows them over the tabs', line, false, '/movil/Compras', true],
    ['a wide window opens their tab', line, true, '/movil/compras', false],
    ['a home account opens its tab', home, false, '/residencial/compras', false],
  ])('%s', async (_, account, isWide, url, isOver) => {
    data.selectedAccount.set(account);
    isDesktop.set(isWide);
    await routes.navigateToComprar('recargas');
    expect([TestBed.inject(Router).url, data.isModalPopUpOpen()]).toEqual([url, isOver]);
  });

  // Packages come first, to show that they leave the number alone; the top-up then removes it and
  // replaces the noted tab.
  test('a top-up forgets the number of another line', async () => {
    data.selectedAccount.set(line);
    await routes.navigateToComprar('paquetes');
    expect(Object.fromEntries(stored)).toEqual({ phoneNoForRecharge: '70099999', setActiveFloatingTab: 'paquetes' });
    await routes.navigateToComprar('recharges');
    expect(Object.fromEntries(stored)).toEqual({ setActiveFloatingTab: 'recharges' });
  });
});

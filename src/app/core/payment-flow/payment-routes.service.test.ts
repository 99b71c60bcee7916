/*
 * Checks where payment steps and the purchases page open, using the real router with a catch-all
 * route, so that each address is accepted and can be read back from `Router.url`. The selected
 * account and the window width decide between the purchases tab and the page over the tabs. The
 * fake key-value store writes to `stored`, which shows what a reload would find.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { KeyValueStore } from '@platform/key-value-store';
import { beforeEach, describe, expect, test } from 'vitest';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { SETTINGS } from '../settings';
import { LayoutService } from '../ui/layout.service';
import { PaymentRoutesService } from './payment-routes.service';

@Component({ template: '' })
class AnyPage {}

const line: UserAccount = { businessUnit: 'mobile', msisdn: '70012345', billingType: 'POS' };
const home: UserAccount = { businessUnit: 'home', billingAccountId: 'B1' };

/**
 * Shared by all tests in the file, so `beforeEach` sets it back to false.
 */
const isDesktop = signal(false);
let stored: Map<string, unknown>;
let routes: PaymentRoutesService;
let data: DataService;

beforeEach(async () => {
  // A number left over from an earlier top-up of another line.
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
  // The start page is under a tab, so `getStartRoute` takes its path from the open tab until a
  // test navigates elsewhere.
  await TestBed.inject(Router).navigateByUrl('/residencial/facturacion');
});

test('places a payment step below the tab, or below the purchases page while that is open', async () => {
  data.selectedAccount.set(line);
  expect(routes.getPaymentRoute('factura', 'cardStep')).toBe('/residencial/facturacion/pago-tarjeta');
  // The capital C matters: `/movil/Compras` is the page over the tabs, while `/movil/compras` is
  // the tab. From a page below the former, the step's address starts at `/movil/Compras` and drops
  // `modificar-numero`.
  await TestBed.inject(Router).navigateByUrl('/movil/Compras/modificar-numero');
  expect(routes.getPaymentRoute('compras', 'choice')).toBe('/movil/Compras/paquete-inicio');
});

describe('opening the purchases page', () => {
  test.each<[string, UserAccount, boolean, string]>([
    ['a phone shows the purchases page over the tabs', line, false, '/movil/Compras'],
    ['a wide window opens the purchases tab', line, true, '/movil/compras'],
    ['a home account opens the purchases tab', home, false, '/residencial/compras'],
  ])('%s', async (_, account, isWide, url) => {
    data.selectedAccount.set(account);
    isDesktop.set(isWide);
    await routes.navigateToComprar('recargas');
    expect(TestBed.inject(Router).url).toBe(url);
  });

  test('removes the number of another line when a top-up starts', async () => {
    data.selectedAccount.set(line);
    await routes.navigateToComprar('paquetes');
    // Packages aren't a top-up section, so the stored number stays and only the section is added.
    expect(Object.fromEntries(stored)).toEqual({ phoneNoForRecharge: '70099999', setActiveFloatingTab: 'paquetes' });
    await routes.navigateToComprar('recharges');
    expect(Object.fromEntries(stored)).toEqual({ setActiveFloatingTab: 'recharges' });
  });
});

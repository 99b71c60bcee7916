import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test } from 'vitest';
import { DataService } from '@core/state/data.service';
import { MemoryStore } from '@core/session/testing/test-session';
import { SETTINGS } from '@core/settings';
import { browserHistory, isDeeplinkForCompras } from '@core/storage/stored-keys';
import { TabsService } from '@core/tabs/tabs.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { KeyValueStore } from '@platform/key-value-store';
import { TabChangeService } from '../tabs/tab-change.service';
import { ModalPopupHeaderComponent } from './modal-popup-header.component';
import { pagesBelowPurchases } from './purchases.routes';

beforeEach(() => localStorage.clear());

/** Visits the pages `visited`, closes the purchases page, and returns the page that opens then. */
async function close(visited: string[], isBrowserBuild = 'true'): Promise<string | undefined> {
  let page: string | undefined;
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode: 'PA', isBrowserBuild } },
      { provide: KeyValueStore, useValue: new MemoryStore() },
      { provide: TabChangeService, useValue: { tabChange: () => undefined } },
      { provide: NavigatorService, useValue: { backTo: async (path: string) => void (page = path) } },
    ],
  });
  TestBed.inject(Router);
  TestBed.inject(Location).go('/movil/Compras');
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn: '1', billingType: 'prepaid' });
  TestBed.inject(TabsService).templateApiData.set({ data: [{ pageType: 'consumos' }, { pageType: 'saldos' }] });
  browserHistory.set([...visited, '/movil/Compras'].map((url) => ({ url, title: '', name: url })));
  const header = TestBed.createComponent(ModalPopupHeaderComponent);
  await header.whenStable();
  header.nativeElement.querySelector('button').click();
  await header.whenStable();
  return page;
}

test.each([
  [['/mis-servicios', '/movil/saldos'], '/movil/saldos'],
  [['/movil/saldos', '/movil/saldos/modificar-numero'], '/movil/saldos'],
  [['/movil/saldos', '/movil/compras/paquete-verificar'], '/movil/consumos'],
  [['/mis-servicios', '/residencial/facturacion'], '/movil/consumos'],
  [[], '/movil/consumos'],
])('after the pages %o, closing the purchases opens %s', async (visited, page) => {
  expect(await close(visited)).toBe(page);
});

test('on a device, closing the purchases page leads to the first tab once after a deep link opened it', async () => {
  isDeeplinkForCompras.set('true');
  expect(await close(['/mis-servicios', '/movil/saldos'], 'false')).toBe('/movil/consumos');
  expect(isDeeplinkForCompras.get()).toBeUndefined();
});

test('the purchases page has no steps that choose the method of a bill or show its summary', () => {
  expect(pagesBelowPurchases.size).toBe(35);
  const has = (page: string) => pagesBelowPurchases.has(page);
  expect(['pago-inicio', 'pago-tarjeta', 'pago-confirmacion', 'autopago-inicio'].some(has)).toBe(false);
  expect(['recarga-inicio', 'paquete-verificar/detalles', 'pago-verificar', 'modificar-numero'].every(has)).toBe(true);
});

import { Location } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavigationStart, Router, provideRouter, withDisabledInitialNavigation } from '@angular/router';
import { expect, test, vi } from 'vitest';
import { SurveyService } from '@core/analytics/survey.service';
import { Auth0Client } from '@core/session/auth0-client';
import { DataService } from '@core/state/data.service';
import { MemoryStore, testSession, tokenWith } from '@core/session/testing/test-session';
import { deeplinkObject, idToken } from '@core/storage/stored-keys';
import { FirstNavigation } from './first-navigation.service';
import { FirstScreen } from './first-screen.service';

@Component({ template: '' })
class Page {}

const account = { businessUnit: 'mobile', msisdn: '701', billingType: 'postpaid' };

async function start(address: string, records: Record<string, unknown> = {}) {
  const store = new MemoryStore();
  for (const [key, value] of Object.entries(records)) store.records.set(key, value);
  const handleReturn = vi.fn(async () => undefined);
  TestBed.configureTestingModule({
    providers: [
      ...testSession({}, store),
      provideRouter([{ path: '**', component: Page }], withDisabledInitialNavigation()),
      provideLocationMocks(),
      { provide: Auth0Client, useValue: { handleReturn, returnFailure: () => undefined } },
      { provide: SurveyService, useValue: { setMedaliaFormData: vi.fn(), updateMedaliaMaintainanceMode: vi.fn() } },
    ],
  });
  TestBed.inject(Location).go(address);
  const opened: string[] = [];
  TestBed.inject(Router).events.subscribe((event) => {
    if (!(event instanceof NavigationStart)) return;
    expect(handleReturn).toHaveBeenCalled();
    opened.push(event.url);
  });
  const { usable } = TestBed.inject(FirstScreen);
  await TestBed.inject(FirstNavigation).begin();
  await usable;
  return { opened, data: TestBed.inject(DataService) };
}

test('a reload inside a payment opens the page where it began, and restores the session', async () => {
  idToken.set(tokenWith({}));
  const { opened, data } = await start('/movil/facturacion/pago-verificar', {
    is_selected_account: account,
    user_accounts: JSON.stringify([account]),
  });
  expect(opened).toEqual(['/movil/facturacion']);
  expect([data.selectedAccount(), data.accountList()]).toEqual([account, [account]]);
});

test('stored values that can’t be read count as not stored', async () => {
  idToken.set(tokenWith({}));
  const { opened, data } = await start('/movil/facturacion', { user_accounts: '[{' });
  expect(opened).toEqual(['/mis-servicios']);
  expect(data.accountList()).toBeUndefined();
});

test.each([
  ['/mobile/billing', false, '/ingresar'],
  ['/mobile/billing', true, '/mis-servicios'],
  ['//mobile/billing', true, '/mis-servicios'],
])('the link %s is kept until the accounts are loaded (signed in: %s)', async (address, isSignedIn, page) => {
  if (isSignedIn) idToken.set(tokenWith({}));
  const { opened } = await start(address);
  expect([opened, deeplinkObject.get()?.path]).toEqual([[page], '/mobile/billing']);
});

test('restores no data of the last session when nobody is signed in', async () => {
  const { opened, data } = await start('/movil/facturacion', { is_selected_account: account });
  expect(opened).toEqual(['/ingresar']);
  expect(data.selectedAccount()).toBeUndefined();
});

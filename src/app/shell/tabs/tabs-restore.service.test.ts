/*
 * Runs the restore of an account's tabs against a simulated server answer and looks at the address
 * where the router ends. The real router, `DataService` and `TabsRestoreService` work together,
 * while storage, settings, the template request and navigation are replaced. Each case first opens
 * an address, then selects a home account, then restores, because the restore compares the open
 * tab with that account.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, test } from 'vitest';
import { KeyValueStore } from '@platform/key-value-store';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import type { TabTemplate } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { MemoryStore } from '@core/session/testing/test-session';
import { SETTINGS } from '@core/settings';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { TabsRestoreService } from './tabs-restore.service';

@Component({ template: '' })
class Page {}

// A case gives the address at the start and the one expected at the end. Both moves end on
// `facturacion`, the first tab of the template. In the last case `compras` exists in the template,
// but `movil` isn't the route of a home account.
test.each([
  ['its own tab', '/residencial/compras', '/residencial/compras'],
  ['a tab that it does not have', '/residencial/soporte-tecnico', '/residencial/facturacion'],
  ['a line’s tab of the same name', '/movil/compras', '/residencial/facturacion'],
])('restores the tabs of a home account when the address names %s', async (_, address, end) => {
  const template: TabTemplate = { data: [{ pageType: 'facturacion' }, { pageType: 'compras' }] };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: Page }]),
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode: 'PA', isBrowserBuild: 'true' } },
      { provide: KeyValueStore, useValue: new MemoryStore() },
      { provide: ConfigurationApiService, useValue: { getAccountTemplatesDataFromApi: async () => template } },
      {
        provide: LoadingService,
        useValue: { isLoading: () => false, during: (_tag: string, work: () => unknown) => work() },
      },
      {
        provide: NavigatorService,
        // The factory gets no arguments, so the default fetches the test's router. Returning the
        // promise lets `restore()` wait until the move is finished.
        useFactory: (router = TestBed.inject(Router)) => ({ root: (path: string) => router.navigateByUrl(path) }),
      },
      { provide: SurveyService, useValue: { addQuorvelNPS_ScreenName: () => undefined } },
      { provide: TrackingService, useValue: {} },
    ],
  });
  const router = TestBed.inject(Router);
  await router.navigateByUrl(address);
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'home', billingAccountId: '900' });
  await TestBed.inject(TabsRestoreService).restore();
  expect(router.url).toBe(end);
});

/*
 * Sets up Angular's test module so that services send their requests to a scripted back end
 * instead of the network. `testApi` supplies fixed settings and mocks for analytics, native HTTP
 * and translations, selects an account, and returns what a test needs to answer requests and look
 * at the mocks. Tests call it first, and inject the service that they examine afterwards.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { vi } from 'vitest';
import { NativeHttp } from '@platform/native-http';
import { SegmentService } from '../../analytics/segment.service';
import { TrackingService } from '../../analytics/tracking.service';
import type { UserAccount } from '../../records/account';
import { DataService } from '../../state/data.service';
import { SETTINGS, Settings } from '../../settings';

export const mobileLine: UserAccount = { businessUnit: 'mobile', msisdn: '50588001122', billingType: 'PRE' };
export const homeAccount: UserAccount = {
  businessUnit: 'home',
  billingAccountId: '900100',
  primarySubscriberId: 'S-7',
};
export const temporaryAccount: UserAccount = { ...homeAccount, billingType: 'TEMP' };

/** Provides the API services with a scripted back end, for one country and one selected account. */
export function testApi(settings: Partial<Settings> = {}, account: UserAccount = mobileLine) {
  const tracking = { segmentTrack: vi.fn(), sendOwedProductList: vi.fn() };
  const native = { post: vi.fn() };
  // This must come before anything is injected, because TestBed rejects new providers once its
  // injector exists. `settings` is spread last, so `{ countryCode: 'CO' }` replaces 'NI' and
  // leaves the server addresses as they are.
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      {
        provide: SETTINGS,
        useValue: {
          countryCode: 'NI',
          isBrowserBuild: 'true',
          platformBuild: 'web',
          unaraServerUrl: 'https://unara',
          legacyServerUrl: 'https://legacy',
          cmsServerUrl: 'https://cms',
          identityServerUrl: 'https://identity',
          heServerUrl: 'https://he',
          ...settings,
        },
      },
      { provide: TrackingService, useValue: tracking },
      { provide: SegmentService, useValue: { getAnonymousId: () => 'anon-1' } },
      { provide: NativeHttp, useValue: native },
      { provide: TranslateService, useValue: { instant: (key: string) => `text of ${key}` } },
    ],
  });
  // Selected before the function returns, so a service that reads the account while it is being
  // created finds it already.
  TestBed.inject(DataService).selectedAccount.set(account);
  return {
    http: TestBed.inject(HttpTestingController),
    native,
    tracking,
    /** Returns the properties of the analytics events that report failed requests. */
    reports: () =>
      tracking.segmentTrack.mock.calls
        .filter(([event]) => event === 'Server Response Failed')
        .map(([, properties]) => properties),
  };
}

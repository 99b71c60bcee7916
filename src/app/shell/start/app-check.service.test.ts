import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import type { AppConfiguration } from '@core/records/app-configuration';
import { SETTINGS } from '@core/settings';
import { isSiteUnderMaintenance } from '@core/storage/stored-keys';
import { AppConfigurationService } from '@core/tabs/app-configuration.service';
import { LoadingService } from '@core/ui/loading.service';
import { NetworkInfo } from '@platform/device-info';
import { AppCheckService } from './app-check.service';

function setUp() {
  const changes = new Subject<void>();
  const configApiData = () => TestBed.inject(AppConfigurationService).configApiData;
  const ask = vi.fn<() => Promise<AppConfiguration>>();
  const checkAppUpdateVersion = async () => {
    const answer = await ask();
    configApiData().set(answer);
    return answer;
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { isBrowserBuild: 'true' } },
      { provide: ConfigurationApiService, useValue: { checkAppUpdateVersion } },
      { provide: NetworkInfo, useValue: { changes, isOnline: () => true } },
      { provide: LoadingService, useValue: { setHidden: vi.fn() } },
      { provide: SurveyService, useValue: { updateMedaliaMaintainanceMode: vi.fn() } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn(), segmentTrackWithAccountDetails: vi.fn() } },
      { provide: TranslateService, useValue: {} },
    ],
  });
  return { ask, changes, check: TestBed.inject(AppCheckService) };
}

test.each([
  [0, 'offline'],
  [504, 'offline'],
  [500, undefined],
])('a failure with status %s counts as the outage %s', async (status, outage) => {
  const { ask, check } = setUp();
  ask.mockRejectedValue({ status });
  await check.check();
  expect(check.outage()).toBe(outage);
});

test('the app check runs again when the connection returns, and the app opens', async () => {
  const { ask, changes, check } = setUp();
  ask.mockRejectedValueOnce({ status: 0 }).mockResolvedValue({});
  await check.check();
  changes.next();
  await vi.waitFor(() => expect(check.outage()).toBeUndefined());
  changes.next();
  expect(ask).toHaveBeenCalledTimes(2);
});

test('maintenance ends with the next answer that no longer reports it', async () => {
  const { ask, check } = setUp();
  ask.mockResolvedValueOnce({ maintenance: { enable: true, message: 'Volvemos pronto' } }).mockResolvedValue({});
  await check.check();
  TestBed.tick();
  expect([check.outage(), check.maintenance(), isSiteUnderMaintenance.get()]).toEqual([
    'maintenance',
    'Volvemos pronto',
    'true',
  ]);
  await check.check();
  TestBed.tick();
  expect([check.outage(), isSiteUnderMaintenance.get()]).toEqual([undefined, 'false']);
});

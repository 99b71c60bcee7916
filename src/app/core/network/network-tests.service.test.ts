/*
 * Runs the real `NetworkTestsService` against stub settings, plugin, location permission and
 * analytics. Each row turns the background tests on once, then compares what reached the plugin
 * with the number of analytics events. The two can differ, because the plugin is switched before
 * the permission status is read.
 */
import { TestBed } from '@angular/core/testing';
import { LocationPermission } from '@platform/device-info';
import { NetworkTests } from '@platform/network-tests';
import { expect, test } from 'vitest';
import { TrackingService } from '../analytics/tracking.service';
import { SETTINGS } from '../settings';
import { NetworkTestsService } from './network-tests.service';

// The last two columns are the values expected to reach the plugin and the number of events. A
// rejected status gives [true] and 0: the switch has already happened, and only the report is
// dropped.
test.each([
  ['is reported to analytics on a device in Colombia', 'CO', 'false', true, async () => 'GRANTED', [true], 1],
  [
    'is not reported if the status of the location permission is unknown',
    'CO',
    'false',
    true,
    () => Promise.reject(new Error()),
    [true],
    0,
  ],
  ['has no effect in the web build', 'CO', 'true', true, async () => 'GRANTED', [], 0],
  ['has no effect in another country', 'BO', 'false', true, async () => 'GRANTED', [], 0],
  ['has no effect on a device without the speed-test plugin', 'CO', 'false', false, async () => 'GRANTED', [], 0],
])('turning on network tests %s', async (_, countryCode, isBrowserBuild, available, status, switched, reports) => {
  const switches: boolean[] = [];
  const events: unknown[] = [];
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { countryCode, isBrowserBuild } },
      { provide: NetworkTests, useValue: { available, setBackgroundTests: (on: boolean) => switches.push(on) } },
      { provide: LocationPermission, useValue: { status } },
      { provide: TrackingService, useValue: { segmentTrack: (...event: unknown[]) => events.push(event) } },
    ],
  });
  await TestBed.inject(NetworkTestsService).setNetworkBackgroundTestEnabled();
  expect(switches).toEqual(switched);
  expect(events).toHaveLength(reports);
});

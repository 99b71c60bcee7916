/*
 * Checks when `DeviceClockService` blames the device's clock for an expired token. Each case
 * stores a token at one time of a simulated clock and asks at another, so both the arrival and the
 * later moment count.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AlertsService } from '../ui/alerts.service';
import { DeviceClockService } from './device-clock.service';
import { SessionWriter } from './session-writer.service';
import { MemoryStore, testSession, tokenWith } from './testing/test-session';

const minutes = 60_000;
const issued = 1_000_000_000;

beforeEach(() => {
  // Fake only `Date`, so that timers keep running while the session is stored.
  vi.useFakeTimers({ toFake: ['Date'] });
  TestBed.configureTestingModule({
    providers: [
      testSession({}, new MemoryStore()),
      { provide: AlertsService, useValue: {} },
      { provide: TranslateService, useValue: {} },
    ],
  });
});
afterEach(() => vi.useRealTimers());

// The test's token is valid for 60 minutes, but the app counts it as expired after 55 minutes.
test.each([
  ['a clock 58 minutes ahead', 58, 0, false, true],
  ['a correct clock, when the token arrives', 0, 0, false, false],
  ['a correct clock, after the token has expired', 0, 56, false, false],
  ['a correct clock, after the token has expired, with skipArrival', 0, 56, true, true],
  ['a clock 10 minutes behind, after the token has expired', -10, 70, true, false],
])('a wrong clock is detected: %s', async (_, ahead, later, skipArrival, isWrong) => {
  // Set the clock before `store`, because the arrival counts: 58 minutes ahead, the token is
  // already past its 55 minutes then.
  vi.setSystemTime(issued + ahead * minutes);
  // The claims count seconds, `Date` milliseconds: `iat` is 1,000,000 and `exp` 1,003,600.
  const IdToken = tokenWith({ iat: issued / 1000, exp: issued / 1000 + 3600 });
  await TestBed.inject(SessionWriter).store({ IdToken }, { newSession: true });
  // The clock's error stays while time passes: in the last row it reads -10 + 70 = 60 minutes
  // after the issue.
  vi.setSystemTime(issued + (ahead + later) * minutes);
  expect(TestBed.inject(DeviceClockService).chkTokenExpiredByAWSTime(skipArrival)).toBe(isWrong);
});

test('the clock doesn’t count as wrong when there is no session', () => {
  expect(TestBed.inject(DeviceClockService).chkTokenExpiredByAWSTime(true)).toBe(false);
});

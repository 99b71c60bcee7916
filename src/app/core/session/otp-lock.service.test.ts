/*
 * Runs the lock for one-time codes on fake timers, and checks when it ends and which waiting time
 * the message names. The fake translation returns the bare number of seconds, so the alert's
 * argument is the remaining time itself.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SETTINGS } from '../settings';
import { AlertsService } from '../ui/alerts.service';
import { OtpLockService } from './otp-lock.service';

const number = '88887777';
let lock: OtpLockService;
const presentSimpleAlert = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { countryCode: 'NI' } },
      { provide: AlertsService, useValue: { presentSimpleAlert } },
      { provide: TranslateService, useValue: { instant: (_: string, { seconds }: { seconds: number }) => seconds } },
    ],
  });
  lock = TestBed.inject(OtpLockService);
});
afterEach(() => vi.useRealTimers());

// The second call comes after 20 seconds. If the first interval were still running, it would
// release the number 10 seconds later, before the check at 29.
test('a second lock of the same number starts the 30 seconds again', () => {
  lock.setIntervalForOTP(number);
  vi.advanceTimersByTime(20_000);
  lock.setIntervalForOTP(number);
  vi.advanceTimersByTime(29_000);
  expect(lock.isLocked(number)).toBe(true);
  vi.advanceTimersByTime(1000);
  expect(lock.otpTimerObject()).toEqual({ resendOTPTimerStatus: false, resendOTPTimer: 0, msisdn: number });
  expect(vi.getTimerCount()).toBe(0);
});

// The state still says locked, but for an empty text, which doesn't equal the number.
test('locking an empty text releases the number', () => {
  lock.setIntervalForOTP(number);
  lock.setIntervalForOTP('');
  expect(lock.isLocked(number)).toBe(false);
});

// The limit is 30 seconds by default and 10 in the payment flow: 30 - 12 = 18 and 10 - 4 = 6.
test.each([
  [undefined, 12, 18],
  ['paymentflow', 4, 6],
] as const)('in the flow %s, the message after %i seconds names %i seconds', (flow, passed, left) => {
  lock.setIntervalForOTP(number, flow);
  vi.advanceTimersByTime(passed * 1000);
  void lock.showResendOTPErrorModal(flow);
  expect(presentSimpleAlert).toHaveBeenLastCalledWith(left);
});

test('a lock ends in time, even if the user sets the clock back', () => {
  lock.setIntervalForOTP(number);
  vi.advanceTimersByTime(10_000);
  vi.setSystemTime(Date.now() - 3_600_000);
  vi.advanceTimersByTime(1000);
  void lock.showResendOTPErrorModal();
  // 10 + 1 seconds have passed, and 30 - 11 = 19. The hour that the clock went back must not
  // count.
  expect(presentSimpleAlert).toHaveBeenLastCalledWith(19);
  vi.advanceTimersByTime(19_000);
  expect(lock.isLocked(number)).toBe(false);
});

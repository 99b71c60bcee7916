/*
 * Checks when `AccountOffersService` requests offers again, by counting calls to a stub loader
 * under fake timers. The setup selects a prepaid line and makes the first load, so each test
 * starts with a count of 1 and a running wait for the offers to age.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DataService } from '../state/data.service';
import { SessionState } from '../state/session-state';
import { SETTINGS } from '../settings';
import { AccountOffersService } from './account-offers.service';
import { AvailableOffersService } from './available-offers.service';

const minutes = 60_000;
const load = vi.fn(async () => ({}));
let offers: AccountOffersService;

beforeEach(async () => {
  // The timers must be faked before the first load, which starts the wait.
  vi.useFakeTimers();
  load.mockClear();
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { countryCode: 'PA', enablePrepaidSetting: 'true' } },
      { provide: AvailableOffersService, useValue: { initilizeAvailableOffersData: load } },
    ],
  });
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn: '1', billingType: 'prepaid' });
  offers = TestBed.inject(AccountOffersService);
  await offers.getAvailableOffers();
});
afterEach(() => {
  // Ends the subscription that waits for old offers, so that it can't outlast its test.
  offers.reset();
  vi.useRealTimers();
});

test('requests the offers again half an hour after the last load', async () => {
  await vi.advanceTimersByTimeAsync(20 * minutes);
  await offers.getAvailableOffers();
  // The load at minute 20 restarts the wait. At minute 49 the count is still 2, and at minute 51,
  // 31 minutes after that load, it is 3.
  await vi.advanceTimersByTimeAsync(29 * minutes);
  expect(load).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(2 * minutes);
  expect(load).toHaveBeenCalledTimes(3);
});

test('requests old offers only when the user can see the app again', async () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  await vi.advanceTimersByTimeAsync(24 * 60 * minutes);
  expect(load).toHaveBeenCalledTimes(1);
  hidden.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  // No timer has to advance here, because the service calls the loader before its first await.
  expect(load).toHaveBeenCalledTimes(2);
});

test.each([
  ['another account is chosen', () => offers.reset()],
  ['the session has ended', () => TestBed.inject(SessionState).end()],
])('stops requesting offers once %s', async (_, change) => {
  change();
  await vi.advanceTimersByTimeAsync(60 * minutes);
  expect(load).toHaveBeenCalledTimes(1);
});

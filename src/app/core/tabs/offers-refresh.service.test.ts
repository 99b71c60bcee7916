import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DataEventsService } from '../events/data-events.service';
import { SessionState } from '../session/session-state';
import { OffersRefreshService } from './offers-refresh.service';

const minutes = 60_000;
let refreshes: (boolean | null)[];
let refresh: OffersRefreshService;

beforeEach(() => {
  vi.useFakeTimers();
  refresh = TestBed.inject(OffersRefreshService);
  refreshes = [];
  TestBed.inject(DataEventsService)
    .getDataEvent('refresh_compras_tab')
    .subscribe((value) => refreshes.push(value));
});
afterEach(() => vi.useRealTimers());

test('the offers are asked for once, half an hour after the last load', () => {
  refresh.startAvailableOfferLoop();
  vi.advanceTimersByTime(20 * minutes);
  refresh.startAvailableOfferLoop();
  vi.advanceTimersByTime(29 * minutes);
  expect(refreshes).toEqual([null]);
  vi.advanceTimersByTime(60 * minutes);
  expect(refreshes).toEqual([null, true]);
});

test.each([
  ['a stop', () => refresh.stopAvailableOfferLoop(), [null, false]],
  ['the end of the session', () => TestBed.inject(SessionState).end(), [null]],
])('after %s no refresh comes', (_, stop, expected) => {
  refresh.startAvailableOfferLoop();
  vi.advanceTimersByTime(10 * minutes);
  stop();
  vi.advanceTimersByTime(60 * minutes);
  expect(refreshes).toEqual(expected);
});

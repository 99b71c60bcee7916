import { FormControl } from '@angular/forms';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { expiryOf, expiryValidator, formatExpiry } from './card-expiry';

test.each([
  ['one digit that can begin no month', '3', '', '03 / '],
  ['a month', '12', '1', '12 / '],
  ['all digits', '1227', '', '12 / 27'],
  ['a month of one digit and its slash', '1/', '1', '01 / '],
  ['a long year', '12 / 2027', '12 / 202', '12 / 27'],
  ['a digit too many', '12 / 279', '12 / 27', '12 / 27'],
  ['the separator deleted', '12 /', '12 / ', '1'],
  ['the year deleted', '12 / ', '12 / 2', '12 / '],
])('%s', (_, typed, before, shown) => expect(formatExpiry(typed, before)).toBe(shown));

test('has a year of four digits', () => {
  expect([expiryOf('12 / 27'), expiryOf('12 / 2027'), expiryOf(null)]).toEqual([
    { month: '12', year: '2027' },
    { month: '12', year: '2027' },
    { month: '', year: '' },
  ]);
});

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test.each([
  ['12 / 26', '2026-12-31T23:59:59', true],
  ['12 / 26', '2027-01-01T00:00:00', false],
  ['02 / 27', '2027-01-31T12:00:00', true],
  ['13 / 27', '2026-01-01T00:00:00', false],
  ['00 / 27', '2026-01-01T00:00:00', false],
  ['12 / 2', '2026-01-01T00:00:00', false],
  ['', '2026-01-01T00:00:00', false],
])('a card with "%s" at %s: %s', (expiry, now, isValid) => {
  vi.setSystemTime(new Date(now));
  expect(expiryValidator(new FormControl(expiry)) === null).toBe(isValid);
});

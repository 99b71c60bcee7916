/*
 * Covers formatting while typing, reading the typed date, and validation against the current time.
 * The formatter gets the previous text too, since only a comparison reveals a deleted separator.
 * The validator reads the system clock, so the tests replace it with a fake one.
 */
import { FormControl } from '@angular/forms';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { expiryOf, expiryValidator, formatExpiry } from './card-expiry';

// In the row "12 /" after "12 / ", only the last blank was deleted, so the digits "12" lose their
// last one and "1" remains.
test.each([
  ['a digit that can only be a whole month', '3', '', '03 / '],
  ['a month of two digits', '12', '1', '12 / '],
  ['all digits', '1227', '', '12 / 27'],
  ['a month of one digit and a slash', '1/', '1', '01 / '],
  ['a year of four digits', '12 / 2027', '12 / 202', '12 / 27'],
  ['a superfluous digit', '12 / 279', '12 / 27', '12 / 27'],
  ['a deleted separator', '12 /', '12 / ', '1'],
  ['a deleted year', '12 / ', '12 / 2', '12 / '],
])('formats a typed date with %s', (_, typed, before, shown) => expect(formatExpiry(typed, before)).toBe(shown));

test('reads the month and a four-digit year from the typed date', () => {
  expect([expiryOf('12 / 27'), expiryOf('12 / 2027'), expiryOf(null)]).toEqual([
    { month: '12', year: '2027' },
    { month: '12', year: '2027' },
    { month: '', year: '' },
  ]);
});

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

// A card for "12 / 26" expires at the start of 1 January 2027. The times have no offset and are
// read as local time, like the expiry itself, so the rows hold in any time zone.
test.each([
  ['12 / 26', '2026-12-31T23:59:59', true],
  ['12 / 26', '2027-01-01T00:00:00', false],
  ['02 / 27', '2027-01-31T12:00:00', true],
  ['13 / 27', '2026-01-01T00:00:00', false],
  ['00 / 27', '2026-01-01T00:00:00', false],
  ['12 / 2', '2026-01-01T00:00:00', false],
  ['', '2026-01-01T00:00:00', false],
])('a card that expires "%s" is valid at %s: %s', (expiry, now, isValid) => {
  vi.setSystemTime(new Date(now));
  expect(expiryValidator(new FormControl(expiry)) === null).toBe(isValid);
});

/*
 * Checks how measured values, failure codes and dates become the texts of the speed test.
 */
import { expect, test } from 'vitest';
import { speedReport, speedTestFailure, writtenTime } from './speed-report';

test('the speed report formats each value by its own rule, and treats zero as a value', () => {
  const full = { uploadSpeed: 0, downloadSpeed: 15.456, packetLoss: 0.5, ping: 23.456, jitter: 12.9, server: 'Cali' };
  expect(speedReport({ ...full, connectionType: '4G' }).map(([, value]) => value)).toEqual([
    'Cali',
    '0.00 Mbps',
    '15.46 Mbps',
    '4G',
    '0.50%',
    '23.456 ms',
    '12 ms',
  ]);
  // The set merges the seven lines into one value, which proves that absent, null and empty values
  // all give the same dashes.
  expect(new Set(speedReport({ ping: null, server: '' }).map(([, value]) => value))).toEqual(new Set(['---']));
});

// 'constructor' is a property that plain objects inherit, so this case would catch a lookup by
// object key instead of by Map.
test.each([
  [8, 'ERROR_8'],
  ['16', 'ERROR_16'],
  ['ISP mismatch', 'ERROR_16'],
  ['ok', 'ERROR_0'],
  [9, 'ERROR_BODY'],
  ['', 'ERROR_BODY'],
  ['constructor', 'ERROR_BODY'],
])('the failure "%s" has the text %s', (code, key) => {
  expect(speedTestFailure(code)).toBe(`NETWORK_POPUP.${key}`);
});

test('the date of a speed test has day, month, hours and minutes with two digits', () => {
  // Months count from zero in a Date, so 2 is March and is written as 03.
  expect(writtenTime(new Date(2024, 2, 5, 9, 7))).toBe('05-03-2024 / 09:07 hrs.');
});

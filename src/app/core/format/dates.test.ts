import { expect, test } from 'vitest';
import { getFormattedDate } from './dates';

test('a formatted date is the same moment, in local time', () => {
  const written = getFormattedDate(Date.UTC(2024, 7, 5, 3, 4, 5));
  expect(written).toMatch(/^2024-08-0\dT\d\d:\d\d:05[+-]\d\d:\d\d$/);
  expect(Date.parse(written)).toBe(Date.UTC(2024, 7, 5, 3, 4, 5));
  expect(getFormattedDate('no date')).toBe('');
});

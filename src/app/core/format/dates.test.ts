import { expect, test } from 'vitest';
import { convertToEnglish, dateWithHour, getFormattedDate } from './dates';

test.each([
  ['05-Ago-2024', 'Aug 05 2024'],
  ['05/08/2024', '08 05 2024'],
  ['05/08/24', undefined],
])('%s in English order is %s', (date, expected) => expect(convertToEnglish(date)).toBe(expected));

test('a formatted date is the same moment, in local time', () => {
  const written = getFormattedDate(Date.UTC(2024, 7, 5, 3, 4, 5));
  expect(written).toMatch(/^2024-08-0\dT\d\d:\d\d:05[+-]\d\d:\d\d$/);
  expect(Date.parse(written)).toBe(Date.UTC(2024, 7, 5, 3, 4, 5));
  expect(getFormattedDate('no date')).toBe('');
});

test('midnight in the time zone is hour 00 of its own day', () => {
  expect(dateWithHour(new Date('2024-08-05T05:30:00Z'), 'America/Bogota')).toBe('2024080500');
  expect(dateWithHour(new Date('2024-08-05T05:30:00Z'), 'America/Guatemala')).toBe('2024080423');
});

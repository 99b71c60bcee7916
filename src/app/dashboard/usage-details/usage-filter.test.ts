import { expect, test } from 'vitest';
import { type UsageFilter, filterData } from './usage-filter';

const record = (name: string, eventType: string, value?: string) => ({
  destination: { formattedValue: name },
  eventType,
  dateTimeStart: { value },
});
const records = [
  record('first', 'S', '2026-03-01T23:59:00-05:00'),
  record('middle', 'E', '2026-03-05 08:00'),
  record('last', 'S', '2026-03-09'),
  record('undated', 'E'),
];

test.each<[string, UsageFilter, string[]]>([
  ['no filter', {}, ['first', 'middle', 'last', 'undated']],
  ['a type', { eventType: 'S' }, ['first', 'last']],
  ['both days, inclusive', { start: '2026-03-01', end: '2026-03-05' }, ['first', 'middle']],
  ['the first day alone', { start: '2026-03-05' }, ['middle', 'last']],
  ['the last day alone', { end: '2026-03-05' }, ['first', 'middle']],
  ['a type and both days', { eventType: 'E', start: '2026-03-02', end: '2026-03-09' }, ['middle']],
  ['days in the wrong order', { start: '2026-03-09', end: '2026-03-01' }, []],
])('filters calls with %s', (_, filter, names) => {
  expect(filterData(records, filter).map(({ destination }) => destination?.formattedValue)).toEqual(names);
});

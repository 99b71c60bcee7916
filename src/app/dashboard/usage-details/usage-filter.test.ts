/*
 * Checks which of four records `filterData` keeps, and in which order.
 */
import { expect, test } from 'vitest';
import { type UsageFilter, filterData } from './usage-filter';

const record = (name: string, eventType: string, value?: string) => ({
  destination: { formattedValue: name },
  eventType,
  dateTimeStart: { value },
});
/**
 * The record 'first' still counts as March 1, although its time is already March 2 in UTC, because
 * the day is cut from the text without conversion. The record 'undated' has no day, so either
 * limit alone is enough to drop it.
 */
const records = [
  record('first', 'S', '2026-03-01T23:59:00-05:00'),
  record('middle', 'E', '2026-03-05 08:00'),
  record('last', 'S', '2026-03-09'),
  record('undated', 'E'),
];

test.each<[string, UsageFilter, string[]]>([
  ['none', {}, ['first', 'middle', 'last', 'undated']],
  ['type', { eventType: 'S' }, ['first', 'last']],
  ['first and last day, inclusive', { start: '2026-03-01', end: '2026-03-05' }, ['first', 'middle']],
  ['first day only', { start: '2026-03-05' }, ['middle', 'last']],
  ['last day only', { end: '2026-03-05' }, ['first', 'middle']],
  ['type, first and last day', { eventType: 'E', start: '2026-03-02', end: '2026-03-09' }, ['middle']],
  ['first day after the last day', { start: '2026-03-09', end: '2026-03-01' }, []],
])('keeps the calls that match the filter: %s', (_, filter, names) => {
  expect(filterData(records, filter).map(({ destination }) => destination?.formattedValue)).toEqual(names);
});

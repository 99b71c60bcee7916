/*
 * Checks how invoices are grouped into months and filtered by a range, using three dated invoices
 * and several whose month can't be read.
 */
import { expect, test } from 'vitest';
import type { Invoice } from '@core/records/billing';
import { invoicesWithin, monthsOf } from './invoice-months';

const endingOn = (endDateTime: string | null): Invoice => ({ billingCycle: { value: { endDateTime } } });
const [march, january, december] = ['2026-03-31T00:00:00', '2026-01-31', '2025-12-31'].map(endingOn);
/**
 * None of these yields a month: a date must begin with a four-digit year and a month.
 */
const undated = [endingOn(null), endingOn('31/01'), { billingCycle: null }, {}];

test('returns each month of the invoices once, in order', () => {
  expect(monthsOf([march, january, ...undated, december, endingOn('2026-01-15')])).toEqual([
    { key: '2025-12', label: 'diciembre 2025' },
    { key: '2026-01', label: 'enero 2026' },
    { key: '2026-03', label: 'marzo 2026' },
  ]);
});

test('a range includes its first and last month, and all invoices are returned if there is no range', () => {
  const all = [march, january, ...undated, december];
  expect(invoicesWithin(all, '2026-01', '2026-03')).toEqual([march, january]);
  // The result keeps the order of the input, so January comes before the earlier December.
  expect(invoicesWithin(all, undefined, '2026-01')).toEqual([january, december]);
  expect(invoicesWithin(all)).toBe(all);
});

/*
 * Checks, through requests to the sandbox, that the data amounts on the dashboard are consistent
 * and that the call history has no entry from today or later. A new client starts before each
 * test, and its first line supplies the number in the addresses.
 */
import type { InternetUsage, UsageDetails } from '@core/records/consumption';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { listOf } from '../../src/app/core/format/values';
import { startClient, type Client } from '../testing/client';

let client: Client;
let number: string | undefined;
beforeEach(async () => {
  client = await startClient('carla');
  number = client.customer.lines[0].account.msisdn;
});
afterEach(() => client.sandbox.stop());

test('the displayed amounts of used and remaining data add up to the total', async () => {
  const [plan] = client.customer.lines[0].packages;
  for (const left of [10_240, 6400, 5427, 1100, 1000]) {
    plan.left = left;
    const path = `/mobile/upselling/subscribers/${number}/balances/data?_format=json`;
    const { data } = await client.send<InternetUsage>('GET', path);
    // Brings both texts to GB, so "1000 MB" counts as about 0.98. A missing value becomes NaN and
    // fails the comparison.
    const shown = [data?.summaryUsedValue, data?.summaryRemainingValue].map((value) => {
      const [amount, unit] = String(value?.formattedValue).split(' ');
      return Number(amount) / (unit === 'MB' ? 1024 : 1);
    });
    expect(shown[0] + shown[1], `${left} MB left`).toBeCloseTo(10, 1);
  }
});

test('the list of calls ends with yesterday', async () => {
  const path = `/mobile/billing/subscribers/${number}/calldetails?_format=json`;
  const { data } = await client.send<UsageDetails>('GET', path);
  const days = listOf(data?.callsList).map(({ dateTimeStart }) => String(dateTimeStart?.value).slice(0, 10));
  // The locale `sv` writes year-month-day, so comparing the texts follows the calendar.
  const today = new Date().toLocaleDateString('sv');
  // An empty list would pass the next check without proving anything.
  expect(days.length).toBeGreaterThan(0);
  expect(days.filter((day) => day >= today)).toEqual([]);
});

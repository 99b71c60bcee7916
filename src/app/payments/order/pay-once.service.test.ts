/*
 * Runs `PayOnceService` with mock pay functions and counts the calls, to check that a payment goes
 * out again only after `Unpaid`.
 */
import { TestBed } from '@angular/core/testing';
import { Unpaid } from '@core/api/paying-request';
import { expect, test, vi } from 'vitest';
import { PayOnceService } from './pay-once.service';

/**
 * Payments are recognised by object identity, so the tests share this object only because each of
 * them gets a new service.
 */
const payment = { selectedAccountNumber: '1' };

test('charges once for two presses at the same time and a third one later', async () => {
  const once = TestBed.inject(PayOnceService);
  const charge = vi.fn(async () => 'success');
  // `run` sets `isPaying` before it first awaits, so the second call finds it set and returns
  // undefined.
  expect(await Promise.all([once.run(payment, charge), once.run(payment, charge)])).toEqual(['success', undefined]);
  await once.run(payment, charge);
  expect(charge).toHaveBeenCalledTimes(1);
});

test.each([
  ['with an unknown outcome', async () => undefined, 1],
  ['during which the app failed', () => Promise.reject(new TypeError()), 1],
  ['that was certainly not made', () => Promise.reject(new Unpaid()), 2],
])('a payment %s is sent $2 time(s) by two presses', async (_, end, times) => {
  const once = TestBed.inject(PayOnceService);
  const pay = vi.fn<() => Promise<unknown>>(end);
  await once.run(payment, pay).catch(() => undefined);
  await once.run(payment, pay).catch(() => undefined);
  expect([pay.mock.calls.length, once.isPaying()]).toEqual([times, false]);
});

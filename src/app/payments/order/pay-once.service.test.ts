import { expect, test, vi } from 'vitest';
import { PayOnceService, UNPAID } from './pay-once.service';

const payment = { selectedAccountNumber: '1' };

test('two presses charge once, and so does a third after the first has come through', async () => {
  const once = new PayOnceService();
  const charge = vi.fn(async () => 'success');
  expect(await Promise.all([once.payOnce(payment, charge), once.payOnce(payment, charge)])).toEqual([
    'success',
    undefined,
  ]);
  await once.payOnce(payment, charge);
  expect(charge).toHaveBeenCalledTimes(1);
});

test('a payment whose outcome nobody knows is not sent again', async () => {
  const once = new PayOnceService();
  await once.payOnce(payment, async () => undefined);
  expect([once.wasSent(payment), once.isPaying()]).toEqual([true, false]);
});

test.each([
  ['refused', () => Promise.reject(new Error('refused'))],
  ['given up before money moved', () => Promise.resolve(UNPAID)],
])('a payment that was %s can be tried again', async (_, first) => {
  const once = new PayOnceService();
  await once.payOnce<string>(payment, first).catch(() => undefined);
  expect(await once.payOnce(payment, async () => 'success')).toBe('success');
});

/*
 * Runs `canBePaid` over typed texts and limits: both bounds count as allowed, while empty text or
 * less than one whole unit is refused, and optional amounts or missing limits lift the check.
 */
import { expect, test } from 'vitest';
import { moneyOf } from '@core/format/money';
import { canBePaid } from './other-amount';

const limits = { required: true, min: '10', max: '100' };
test.each([
  ['10', limits, true],
  ['100', limits, true],
  ['9.99', limits, false],
  ['100.01', limits, false],
  ['', limits, false],
  ['0.5', { required: true, min: 0.1 }, false],
  ['500', { ...limits, required: false }, true],
  ['500', { ...limits, max: '' }, true],
  ['500', undefined, true],
])('an amount of "%s" within %o can be paid: %s', (text, rules, expected) => {
  expect(canBePaid(text, moneyOf.PA, rules)).toBe(expected);
});

import { expect, test } from 'vitest';
import { canBePaid, typedAmount } from './other-amount';

test.each([
  ['10.', '2', '10.'],
  ['10.50', '2', '10.50'],
  ['10,5', '2', '10.5'],
  ['10.505', '2', '10.50'],
  ['10.', '0', '10'],
  ['10.50', undefined, '10'],
  ['1a0', '2', '10'],
  ['007', '0', '7'],
  ['-5', '2', '-5'],
])('typing %s with %s decimals leaves %s', (text, decimals, left) => {
  expect(typedAmount(text, { decimals })).toBe(left);
});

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
  ['-5', { required: false }, false],
  ['500', undefined, true],
])('an amount of "%s" within %o can be paid: %s', (text, rules, expected) => {
  expect(canBePaid(text, rules)).toBe(expected);
});

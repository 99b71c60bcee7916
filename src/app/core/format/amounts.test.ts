import { expect, test } from 'vitest';
import { getAmountFromCurrency, getAmountNumber } from './amounts';

test.each([
  ['Bs. 25.50', '25.50', 25.5],
  ['Bs. 25', '25', 25],
  ['Bs.25', '25', 25],
  ['$ 10.50', '10.50', 10.5],
  ['$.50', '.50', 0.5],
  ['B/. 3.75', '3.75', 3.75],
  ['Gs. 25.000', '25.000', 25000],
  ['1.234.567', '1234567', 1234567],
  ['$1,234.56', '1,234.56', 1234.56],
  ['$ 1.234.567,50', '1234567,50', 1234567.5],
  ['-5,25', '-5,25', -5.25],
  ['0.125', '0.125', 0.125],
])('reads %s as the text %s and the number %d', (written, text, number) => {
  expect(getAmountFromCurrency(written)).toBe(text);
  expect(getAmountNumber(written)).toBe(number);
});

test.each(['', '--', 0, null, undefined])('finds no amount in %s', (nothing) => {
  expect(getAmountNumber(nothing)).toBeNull();
});

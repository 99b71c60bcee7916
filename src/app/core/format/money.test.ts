import { expect, test } from 'vitest';
import type { CountryCode } from '../names/countries';
import { moneyOf, moneyText, readAmount, typedAmount } from './money';

test.each<[CountryCode, string, string, string]>([
  ['CO', '50000', '50000', '$ 50.000'],
  ['CO', '$ 50.000', '50000', '$ 50.000'],
  ['CO', '1000,00', '1000', '$ 1.000'],
  ['CO', '1000.00', '1000', '$ 1.000'],
  ['CO', "1'250.000", '1250000', '$ 1.250.000'],
  ['CO', '50,000', '50000', '$ 50.000'],
  ['CR', '₡ 17 500,50', '17500', '₡ 17.500'],
  ['PY', 'Gs. 1.234.567', '1234567', 'Gs. 1.234.567'],
  ['BO', 'Bs. 1,025.50', '1025.50', 'Bs. 1,025.50'],
  ['BO', '1.025,50', '1025.50', 'Bs. 1,025.50'],
  ['GT', 'Q1,200', '1200', 'Q 1,200.00'],
  ['HN', 'L. 1,200.5', '1200.5', 'L. 1,200.50'],
  ['NI', '1,200', '1200', 'C$ 1,200.00'],
  ['NI', '1,20', '1.20', 'C$ 1.20'],
  ['NI', '12.345', '12.34', 'C$ 12.34'],
  ['PA', 'B/. 3.75', '3.75', 'B/. 3.75'],
  ['PA', '10.', '10', 'B/. 10.00'],
  ['PA', '.5', '0.5', 'B/. 0.50'],
  ['SV', '１２,５', '12.5', '$ 12.50'],
  ['SV', '007', '7', '$ 7.00'],
])('%s: "%s" is the amount %s, written %s', (country, text, amount, written) => {
  const money = moneyOf[country];
  expect(readAmount(text, money)).toBe(amount);
  expect(moneyText(amount, money).replace('\u00a0', ' ')).toBe(written);
});

test.each<[CountryCode, string]>([
  ['CO', ''],
  ['CO', '$'],
  ['CO', '1.000.00'],
  ['CO', '-5'],
  ['NI', '1,2000'],
  ['PA', '1.2.3'],
  ['PA', '.'],
])('%s: "%s" is no amount', (country, text) => {
  expect(readAmount(text, moneyOf[country])).toBe('');
});

test.each<[CountryCode, string, string]>([
  ['PA', '12.345', '12.34'],
  ['PA', 'B/. 1,200.505', '1,200.50'],
  ['CO', '$ 50.000', '50.000'],
  ['CO', '1000,', '1000,'],
  ['CO', '1000,005', '1000,00'],
  ['PA', '1a0', '10'],
  ['PA', '-5', '-5'],
])('%s: of "%s" the field keeps "%s"', (country, text, kept) => {
  expect(typedAmount(text, moneyOf[country])).toBe(kept);
});

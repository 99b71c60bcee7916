/*
 * Runs the functions for amounts against tables of examples, each read with the sign, marks and
 * decimals that `moneyOf` gives for a country. Typed texts pass through `typedAmount` and
 * `readAmount`, which return texts, so "1200.5" and "1200.50" are different results. Answers of
 * back ends pass through `sumIn` and `numberIn`, which also have to cope with several shapes of
 * records and with missing amounts.
 */
import { expect, test } from 'vitest';
import type { CountryCode } from '../names/countries';
import { moneyOf, moneyText, numberIn, readAmount, sumIn, typedAmount } from './money';

// One mark before three digits is read by the country's `decimals`. In Colombia (0), "50,000"
// becomes 50000. In Nicaragua (2), the point in "12.345" is the decimal mark, so the third decimal
// is cut off and "12.34" remains. Cents of zero are dropped only where `decimals` is 0: "1000,00"
// becomes "1000" there, but "1025.50" keeps its cents.
test.each<[CountryCode, string, string, string]>([
  ['CO', '50000', '50000', '$ 50.000'],
  ['CO', '$ 50.000', '50000', '$ 50.000'],
  ['CO', '1000,00', '1000', '$ 1.000'],
  ['CO', '1000.00', '1000', '$ 1.000'],
  ['CO', "1'250.000", '1250000', '$ 1.250.000'],
  ['CO', '50,000', '50000', '$ 50.000'],
  ['CO', '72.000,75', '72000.75', '$ 72.000,75'],
  ['CR', '₡ 17 500,50', '17500.50', '₡ 17.500,50'],
  ['PY', 'Gs. 1.234.567', '1234567', 'Gs. 1.234.567'],
  ['BO', 'Bs. 1,025.50', '1025.50', 'Bs. 1,025.50'],
  ['BO', '1.025,50', '1025.50', 'Bs. 1,025.50'],
  ['GT', 'Q1,200', '1200', 'Q 1,200.00'],
  ['HN', 'L. 1,200.5', '1200.5', 'L. 1,200.50'],
  ['NI', '1,200', '1200', 'C$ 1,200.00'],
  ['NI', '1,20', '1.20', 'C$ 1.20'],
  ['NI', '12.345', '12.34', 'C$ 12.34'],
  ['NI', '١٬٢٠٠٫٥٠', '1200.50', 'C$ 1,200.50'],
  ['CO', '۱٬۲۰۰٫۵', '1200.5', '$ 1.200,50'],
  ['PA', 'B/. 3.75', '3.75', 'B/. 3.75'],
  ['PA', '10.', '10', 'B/. 10.00'],
  ['PA', '.5', '0.5', 'B/. 0.50'],
  ['SV', '１٢,۵', '12.5', '$ 12.50'],
  ['SV', '007', '7', '$ 7.00'],
])('%s: "%s" is the amount %s, written %s', (country, text, amount, written) => {
  const money = moneyOf[country];
  expect(readAmount(text, money)).toBe(amount);
  // `moneyText` puts a no-break space after the sign, whereas the table contains an ordinary one.
  expect(moneyText(amount, money).replace('\u00a0', ' ')).toBe(written);
});

// "1.000.00" fails because the same mark would separate both thousands and decimals, and "1,2000"
// because four digits follow a mark that isn't Nicaragua's decimal mark. The minus of "-5" is kept
// until here so that the text is refused instead of being read as 5.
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

// "1000," keeps its comma, because the customer may be about to type the cents. Only decimals
// beyond the second are cut off.
test.each<[CountryCode, string, string]>([
  ['PA', '12.345', '12.34'],
  ['PA', 'B/. 1,200.505', '1,200.50'],
  ['CO', '$ 50.000', '50.000'],
  ['CO', '1000,', '1000,'],
  ['CO', '1000,005', '1000,00'],
  ['PA', '1a0', '10'],
  ['PA', '-5', '-5'],
])('%s: the field keeps "%s" as "%s"', (country, text, kept) => {
  expect(typedAmount(text, moneyOf[country])).toBe(kept);
});

// With 0 places, `marksIn` returns no decimal mark, so "1.500" is 1500 even in Panama, where it
// would otherwise be one and a half.
test.each([
  ['1.500', '1500'],
  ['1,500', '1500'],
  ['1.500.000', '1500000'],
  ['10.50', '10'],
  ['1.5000', ''],
  ['1,5000', ''],
])('"%s", typed into a field without decimals, is the amount "%s" in every country', (text, amount) => {
  for (const money of Object.values(moneyOf)) {
    // Adds one key at a time and filters the field after each, as happens during typing. A filter
    // that cut off a digit halfway, at "1.500" for instance, would spoil the longer amount.
    const typed = [...text].reduce((field, key) => typedAmount(field + key, money, 0), '');
    // The currency is part of both lists so that a failure shows which country it concerns.
    expect([money.currency, readAmount(typed, money, 0)]).toEqual([money.currency, amount]);
  }
});

// `amount` stays as it was sent if `Number` reads the same value from it, so "5.00" remains a
// text. "4.000" becomes the number 4000, because `Number` would read 4. With two prices, "C$
// 185.00" yields 185, which selects the second price and thereby its currency, NIO.
test.each<[CountryCode, string, unknown, number | string, string, string]>([
  [
    'PA',
    'a list with one price',
    { value: [{ amount: 5, currencyId: 'PAB' }], formattedValue: 'B/. 5.00' },
    5,
    'PAB',
    'B/. 5.00',
  ],
  ['NI', 'a list that was sent as a record', { value: { 1: { amount: 5, currencyId: 'USD' } } }, 5, 'USD', 'US$ 5.00'],
  ['PA', 'zero that was sent only as a text', { formattedValue: 'B/. 0.00' }, 0, 'PAB', 'B/. 0.00'],
  ['PA', 'a price outside a list', { value: { amount: '5.00' } }, '5.00', 'PAB', 'B/. 5.00'],
  ['GT', 'a number without a currency', { value: 25.5 }, 25.5, 'GTQ', 'Q 25.50'],
  ['PA', 'an amount without a record', '5', '5', 'PAB', 'B/. 5.00'],
  ['PA', 'an amount with a currency sign', { value: [{ amount: 'B/. 1,005.50' }] }, 1005.5, 'PAB', 'B/. 1,005.50'],
  ['PA', 'a price that was sent only as a text', { value: '', formattedValue: 'B/. 5.00' }, 5, 'PAB', 'B/. 5.00'],
  ['PA', 'a price whose amount is 0, unlike its text', { value: 0, formattedValue: 'B/. 5.00' }, 5, 'PAB', 'B/. 5.00'],
  ['CO', 'an amount with a separator for thousands', { value: '4.000' }, 4000, 'COP', '$ 4.000'],
  ['CO', 'an amount with separators for thousands and cents', { value: '51.234,50' }, 51234.5, 'COP', '$ 51.234,50'],
  ['CO', 'an amount with a decimal point', { value: '51234.5' }, '51234.5', 'COP', '$ 51.234,50'],
  ['NI', 'a price in dollars', { value: [{ amount: 5, currencyId: 'USD' }] }, 5, 'USD', 'US$ 5.00'],
  ['NI', 'dollars that were sent only as a text', { formattedValue: 'US$ 5.00' }, 5, 'USD', 'US$ 5.00'],
  ['CR', 'dollars that are marked with "$"', { value: 25.5, formattedValue: '$25.50' }, 25.5, 'USD', '$25.50'],
  ['BO', 'dollars that are marked with "$us"', { value: 25, formattedValue: '$us 25.00' }, 25, 'USD', '$us 25.00'],
  [
    'CO',
    'dollars that are marked with "$" and "USD"',
    { value: 25, formattedValue: '$ 25.00 USD' },
    25,
    'USD',
    '$ 25.00 USD',
  ],
  ['PA', 'balboas that are marked with "$"', { value: 5, formattedValue: '$5.00' }, 5, 'PAB', '$5.00'],
  ['HN', 'lempiras that are marked with "Lps."', { value: 25, formattedValue: 'Lps. 25.00' }, 25, 'HNL', 'Lps. 25.00'],
  ['BO', 'a price with the code of a foreign currency', { value: 5, formattedValue: '5.00 PYG' }, 5, 'PYG', '5.00 PYG'],
  [
    'NI',
    'two prices, one of which is in the text',
    {
      value: [
        { amount: 5, currencyId: 'USD' },
        { amount: 185, currencyId: 'NIO' },
      ],
      formattedValue: 'C$ 185.00',
    },
    185,
    'NIO',
    'C$ 185.00',
  ],
  ['SV', 'dollars with the currency id "SVO"', { value: { amount: 5, currencyId: 'SVO' } }, 5, 'SVO', '$ 5.00'],
  ['PY', 'a free offer', { value: 0, formattedValue: 'Gratis' }, 0, 'PYG', 'Gratis'],
])('%s: reads amount, currency and text of %s', (country, _, field, amount, currency, text) => {
  const sum = sumIn(field, moneyOf[country]);
  // If `sumIn` returns undefined, the comparison fails with a readable difference instead of an
  // exception.
  expect({ ...sum, text: sum?.text.replace('\u00a0', ' ') }).toMatchObject({ amount, currency, text });
});

// "2 x B/. 5.00" contains two numbers, so neither is chosen. In "-$ 5,25" the minus stands before
// the sign, which is why everything before the digits is searched for it.
test.each<[CountryCode, unknown, number | undefined]>([
  ['PY', 'Gs. 25.000', 25000],
  ['CR', '₡ 17 500,50', 17500.5],
  ['CO', '-$ 5,25', -5.25],
  ['SV', '$.50', 0.5],
  ['PA', '1,234,567.5', 1234567.5],
  ['PA', '2 x B/. 5.00', undefined],
  ['PA', 'Gratis', undefined],
  ['PA', null, undefined],
])('%s: reads the number in %s', (country, text, number) => expect(numberIn(text, moneyOf[country])).toBe(number));

/*
 * Runs `unifyFieldTypes` on small answers and compares the results, then checks that
 * `originalRecord` can undo the conversion for a record that is sent back.
 */
import { expect, test } from 'vitest';
import { originalRecord, unifyFieldTypes } from './field-types';

// A `value` is judged by the field that holds it: 7 under `options` becomes '7', while 5 under
// `price` stays a number because `amount` is an amount field. `issuingCountry` keeps '1', since
// `is` marks a boolean only before a capital letter or an underscore.
test.each([
  [
    'converts labels and formatted values to texts',
    { label: 5, formattedValue: { a: 1 } },
    { label: '5', formattedValue: null },
  ],
  [
    'converts ids and codes to texts',
    { msisdn: 50588001122, code: { value: 1007 } },
    { msisdn: '50588001122', code: { value: '1007' } },
  ],
  [
    'converts the words true and false to booleans',
    { show: 'false', result: { value: 'False' } },
    { show: false, result: { value: false } },
  ],
  [
    'converts 1 and 0 to booleans',
    { isOpen: 1, emailVerified: '0', pinless: { value: '1' } },
    { isOpen: true, emailVerified: false, pinless: { value: true } },
  ],
  [
    'keeps other words in a boolean field',
    { result: 'fail', issuingCountry: '1' },
    { result: 'fail', issuingCountry: '1' },
  ],
  [
    'keeps amounts as they came',
    { price: { value: [{ amount: 5 }] }, dueAmount: { value: '25.50' } },
    { price: { value: [{ amount: 5 }] }, dueAmount: { value: '25.50' } },
  ],
  [
    'converts records in lists',
    { forms: [{ bankList: { options: [{ value: 7 }] } }] },
    { forms: [{ bankList: { options: [{ value: '7' }] } }] },
  ],
  [
    'replaces an error field that reports success with null',
    { error: 'false', error_code: 0, status: [{ code: 12 }] },
    { error: null, error_code: null, status: [{ code: '12' }] },
  ],
])('%s', (_, written, read) => expect(unifyFieldTypes(written)).toEqual(read));

test('restores the original types of converted fields, except in a copy that the customer has changed', () => {
  const { item, nit } = unifyFieldTypes({ item: { category: 4, terms: '1', name: 'Extra' }, nit: { value: 123 } });
  expect(item).toEqual({ category: '4', terms: true, name: 'Extra' });
  expect(originalRecord(item)).toEqual({ category: 4, terms: '1', name: 'Extra' });
  // The spread creates a new object, for which no original values are stored. Otherwise the old
  // 123 would overwrite the customer's '456'.
  expect(originalRecord({ ...nit, value: '456' })).toEqual({ value: '456' });
});

/*
 * Checks that `inOneKind` converts fields by their names, at any depth, and that `asItCame` brings
 * back the values that the back end wrote.
 */
import { expect, test } from 'vitest';
import { asItCame, inOneKind } from './one-kind';

// Each row holds a title, the answer as written and the answer as read. `issuingCountry` keeps its
// '1' because the prefix `is` counts only before a capital letter or an underscore.
test.each([
  ['what is shown is a text', { label: 5, formattedValue: { a: 1 } }, { label: '5', formattedValue: null }],
  [
    'ids and codes are texts',
    { msisdn: 50588001122, code: { value: 1007 } },
    { msisdn: '50588001122', code: { value: '1007' } },
  ],
  [
    'a yes or no in words is one',
    { show: 'false', result: { value: 'False' } },
    { show: false, result: { value: false } },
  ],
  [
    'so is one in digits',
    { isOpen: 1, emailVerified: '0', pinless: { value: '1' } },
    { isOpen: true, emailVerified: false, pinless: { value: true } },
  ],
  ['a word that says neither stays', { result: 'fail', issuingCountry: '1' }, { result: 'fail', issuingCountry: '1' }],
  [
    'amounts go back as they came',
    { price: { value: [{ amount: 5 }] }, dueAmount: { value: '25.50' } },
    { price: { value: [{ amount: 5 }] }, dueAmount: { value: '25.50' } },
  ],
  [
    'what is listed is read, too',
    { forms: [{ bankList: { options: [{ value: 7 }] } }] },
    { forms: [{ bankList: { options: [{ value: '7' }] } }] },
  ],
  [
    'no error is told as none',
    { error: 'false', error_code: 0, status: [{ code: 12 }] },
    { error: null, error_code: null, status: [{ code: '12' }] },
  ],
])('%s', (_, written, read) => expect(inOneKind(written)).toEqual(read));

test('what goes back goes as it came, unless the customer has changed it', () => {
  // The records are changed in place, and the old values 4, '1' and 123 are remembered for each
  // record object.
  const { item, nit } = inOneKind({ item: { category: 4, terms: '1', name: 'Extra' }, nit: { value: 123 } });
  expect(item).toEqual({ category: '4', terms: true, name: 'Extra' });
  expect(asItCame(item)).toEqual({ category: 4, terms: '1', name: 'Extra' });
  // The spread creates a new object without remembered values, so the customer's '456' isn't
  // overwritten with 123.
  expect(asItCame({ ...nit, value: '456' })).toEqual({ value: '456' });
});

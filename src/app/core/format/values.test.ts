/*
 * Checks how values are read from back ends' records, where a field may be plain, wrapped in a
 * record, empty or missing. Most cases concern which of several candidates is used and when the
 * next one takes its place.
 */
import { describe, expect, test } from 'vitest';
import {
  getCurrentData,
  getFormattedValue,
  getLabel,
  getPriceValue,
  listOf,
  returnErrorTextFromErrorResponse,
} from './values';

// The number 0 counts as a value to show, whereas an empty text gives way to `value`.
test.each([
  [{ formattedValue: 0, value: 5 }, 0],
  [{ formattedValue: '', value: 5 }, 5],
  [{ value: null }, ''],
  ['plain', 'plain'],
  [undefined, ''],
])('shows the field %j as "%s"', (field, shown) => {
  expect(getFormattedValue({ field }, 'field')).toBe(shown);
});

// An `amount` of 0 inside a record gives way to "Gratis", but a plain `value` of 0 is returned as
// it is.
test.each([
  [12, 12],
  [{ value: [{ amount: 15 }], formattedValue: 'Bs. 15' }, 15],
  [{ value: '7.50' }, '7.50'],
  [{ value: { amount: 3 } }, 3],
  [{ value: { amount: 0 }, formattedValue: 'Gratis' }, 'Gratis'],
  [{ value: 0 }, 0],
  [{ formattedValue: 'Bs. 9' }, 'Bs. 9'],
  [{ value: [] }, ''],
])('the price of %j is %s', (price, expected) => {
  expect(getPriceValue({ price }, 'price')).toBe(expected);
});

const [a, b] = [{ label: 'a' }, { label: 'b' }];
// "Nada" is left out because its key, `label`, is a name and it isn't a record. The texts under
// the keys 0 and 2 stay.
test.each([
  ['a list', [a, null, b], [a, b]],
  ['a list with a gap', { 0: a, 2: b }, [a, b]],
  ['texts with a gap', { 0: 'a', 2: 'b' }, ['a', 'b']],
  ['entries with names', { first: a, none: null, last: b }, [a, b]],
  ['a message instead of a list', { show: true, label: 'Nada' }, []],
  ['a text', 'Nada', []],
  ['null', null, []],
])('reads %s as a list', (_, written, entries) => expect(listOf<unknown>(written)).toEqual(entries));

test('reads another field if the first one is missing', () => {
  const record = { name: { formattedValue: '' }, alias: { value: 'Plan' }, price: { value: [{ amount: 4 }] } };
  expect(getCurrentData(record, 'title', 'alias')).toBe('Plan');
  // `name` exists, so the fallback isn't read although the text of `name` is empty.
  expect(getCurrentData(record, 'name', 'alias')).toBe('');
  expect(getCurrentData(record, 'price')).toBe(4);
});

test('the back end can replace or hide a label', () => {
  expect(getLabel({ show: true, value: 'Datos' }, 'Internet')).toBe('Datos');
  // A label without `show` is hidden, and the fallback doesn't replace it.
  expect(getLabel({ value: 'Datos' }, 'Internet')).toBe('');
  expect(getLabel(undefined, 'Internet')).toBe('Internet');
});

// In a refused request, the outer `status` is the number 400 and not a list, so the code is read
// from `error`.
describe('the error code of an identity answer', () => {
  const body = { success: false, status: [{ code: 'LOGIN:ERR4' }, { code: 'LOGIN:ERR5' }] };

  test.each([
    ['an answer', body, 'LOGIN:ERR4'],
    ['a refused request', { status: 400, error: body }, 'LOGIN:ERR4'],
    ['a lost connection, as an empty text', { status: 0, error: null }, ''],
  ])('is read from %s', (_, answer, code) => expect(returnErrorTextFromErrorResponse(answer)).toBe(code));
});

/*
 * Checks how descriptions of fields from the back end turn into a form, into the payer's data and
 * into a list of visible fields. Each test passes the same description to the form and to the
 * function that reads it, as the two have to match.
 */
import type { BankForms } from '@core/records/orders';
import { expect, test } from 'vitest';
import { bankFormOf, payerOf, shownFields } from './bank-form';

/**
 * The first entry is only the prompt, so choices start at the second one.
 */
const banks = [
  { value: '0', label: 'Selecciona tu banco' },
  { value: '101', label: 'BANCO ANDINO' },
];
const shown = { show: true, label: '', validations: { minLength: 3 } };

test('sends the typed values, else those of the back end, and empty texts for fields that the form lacks', () => {
  const fields: BankForms['asyncForm'] = {
    bankList: { show: true, options: banks, value: '101' },
    customerName: { ...shown, value: 'Ana' },
    address: { show: false, value: 'Calle 72' },
    email: { ...shown, value: 'ana@kelda.test' },
    documentNumber: shown,
  };
  const form = bankFormOf(fields);
  // The typed name is trimmed, and the emptied e-mail field falls back to the value from the back
  // end.
  form.patchValue({ customerName: ' Ana Morales ', email: '' });
  // `documentNumber` is described but has no value, which gives undefined. Fields without a
  // description, such as `customerType`, give an empty text.
  expect(payerOf(form, fields)).toEqual({
    customerName: 'Ana Morales',
    customerType: '',
    documentType: '',
    documentNumber: undefined,
    email: 'ana@kelda.test',
    address: 'Calle 72',
    phone: '',
    bankCode: '101',
  });
});

test.each<[string, BankForms['asyncForm'], boolean]>([
  ['a preselected bank', { bankList: { show: true, options: banks, value: '101' } }, true],
  ['a preselected bank that the list lacks', { bankList: { show: true, options: banks, value: '999' } }, false],
  ['the prompt of the list as its value', { bankList: { show: true, options: banks, value: '0' } }, false],
  ['no choice, even if none is required', { customerType: { ...shown, validations: { required: false } } }, false],
  ['a text that is too short', { customerName: { ...shown, value: 'Al' } }, false],
  ['a text that is too short in a hidden field', { customerName: { ...shown, show: false, value: 'Al' } }, true],
  ['an invalid e-mail address', { email: { ...shown, value: 'ana@' } }, false],
  ['a preselected choice and no list of options', { documentType: { ...shown, value: 'CC', options: null } }, true],
  ['an empty list of banks', { bankList: { show: true, options: [banks[0]] } }, true],
  ['no fields', null, true],
])('checks whether a form with %s is complete', (_, fields, isComplete) => {
  // For example, 'Al' has two characters where three are required, which makes a visible field
  // invalid but not a hidden one.
  expect(bankFormOf(fields).valid).toBe(isComplete);
});

test('lists the visible fields in display order, with the preselected bank', () => {
  const bankList = { show: true, options: banks, value: '101' };
  // The e-mail address comes first here but last in the result, since the display order decides,
  // and the hidden phone number is dropped.
  const fields = { email: shown, phoneNumber: { show: false }, bankList };
  const rows = shownFields(fields, bankFormOf(fields));
  expect(rows.map(({ name, chosen }) => [name, chosen?.label])).toEqual([
    ['bankList', 'BANCO ANDINO'],
    ['email', undefined],
  ]);
});

import type { BankForms } from '@core/records/orders';
import { expect, test } from 'vitest';
import { bankFormOf, payerOf, shownFields } from './bank-form';

const banks = [
  { value: '0', label: 'Selecciona tu banco' },
  { value: '101', label: 'BANCO ANDINO' },
];
const shown = { show: true, label: '', validations: { minLength: 3 } };

test('the bank is told all that it sent, with what was typed over it, and nothing of what it never named', () => {
  const fields: BankForms['asyncForm'] = {
    bankList: { show: true, options: banks, value: '101' },
    customerName: { ...shown, value: 'Ana' },
    address: { show: false, value: 'Calle 72' },
    email: { ...shown, value: 'ana@kelda.test' },
    documentNumber: shown,
  };
  const form = bankFormOf(fields);
  form.patchValue({ customerName: ' Ana Morales ', email: '' });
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
  ['a bank that is chosen already', { bankList: { show: true, options: banks, value: '101' } }, true],
  ['a bank that the list doesn’t have', { bankList: { show: true, options: banks, value: '999' } }, false],
  ['the prompt of the banks', { bankList: { show: true, options: banks, value: '0' } }, false],
  ['no choice, though none is required', { customerType: { ...shown, validations: { required: false } } }, false],
  ['a short text', { customerName: { ...shown, value: 'Al' } }, false],
  ['a short text that isn’t shown', { customerName: { ...shown, show: false, value: 'Al' } }, true],
  ['an address that is none', { email: { ...shown, value: 'ana@' } }, false],
  ['a known choice whose list is absent', { documentType: { ...shown, value: 'CC', options: null } }, true],
  ['no banks to choose from', { bankList: { show: true, options: [banks[0]] } }, true],
  ['no fields at all', null, true],
])('the form with %s is complete: %#', (_, fields, isComplete) => {
  expect(bankFormOf(fields).valid).toBe(isComplete);
});

test('fields are shown in their own order, and the bank that is sent is the one shown', () => {
  const bankList = { show: true, options: banks, value: '101' };
  const fields = { email: shown, phoneNumber: { show: false }, bankList };
  const rows = shownFields(fields, bankFormOf(fields));
  expect(rows.map(({ name, chosen }) => [name, chosen?.label])).toEqual([
    ['bankList', 'BANCO ANDINO'],
    ['email', undefined],
  ]);
});

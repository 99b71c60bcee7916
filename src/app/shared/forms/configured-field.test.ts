/*
 * Feeds the validators built from a back end field into a real form control, which runs them at
 * once, and compares the names of the resulting errors. The last test passes such errors on to the
 * message function.
 */
import { FormControl } from '@angular/forms';
import type { BackendField } from '@core/records/backend';
import { expect, test } from 'vitest';
import { type FieldRule, lengthMessage, validatorsOf } from './configured-field';

const required = { required: true };

// Two blanks satisfy Angular's `required`, so only "whitespace" is reported for them. "12 / 27"
// has 7 characters and passes because both limits become 5 + 2 = 7.
test.each<[string, BackendField | undefined, FieldRule, unknown, string[]]>([
  ['an absent field', undefined, {}, '', []],
  ['a hidden field', { show: false, validations: required }, {}, '', []],
  ['a required text', { show: true, validations: required }, {}, '  ', ['whitespace']],
  ['an optional text', { show: true, validations: { minLength: 3 } }, {}, '', []],
  ['a text whose limit arrives as text', { show: true, validations: { maxLength: '3' } }, {}, 'abcd', ['maxlength']],
  ['a text with a limit of 0, which means none,', { show: true, validations: { maxLength: 0 } }, {}, 'abcd', []],
  ['a masked text', { show: true, validations: { minLength: 5, maxLength: 5 } }, { maskLength: 2 }, '12 / 27', []],
  ['a field with a check of the form', { show: true }, { checks: [() => ({ nit: true })] }, 'x', ['nit']],
  ['a box that must be ticked', { show: true, validations: required }, { kind: 'checkbox' }, false, ['required']],
  ['a required choice', { show: true, validations: required }, { kind: 'select' }, '', ['required']],
])('the value $3 in %s has the errors $4', (_, field, rule, value, errors) => {
  const control = new FormControl(value, validatorsOf(field, rule));
  // A valid control has null as its errors, which counts here as an empty list.
  expect(Object.keys(control.errors ?? {})).toEqual(errors);
});

test('the message for a wrong length says how long the text may be', () => {
  const { errors } = new FormControl('abcd', validatorsOf({ show: true, validations: { maxLength: 3 } }));
  expect(lengthMessage(errors)).toBe('El campo debe tener un número máximo de 3 caracteres');
});

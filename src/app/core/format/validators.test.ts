/*
 * Runs the validators on standalone form controls, without a form or a page. The expected values
 * are whole error objects, so a renamed error key fails as well.
 */
import { FormControl } from '@angular/forms';
import { expect, test } from 'vitest';
import {
  customEmailValidator,
  getFormValidatorsFromTemplateApi,
  noWhitespaceValidator,
  passwordValidator,
} from './validators';

test.each([
  ['', true],
  ['Ana_P%+1@norvo.com', true],
  ['ana.perez@mail.norvo.com.bo', true],
  ['ana.Perez@norvo.com', false],
  ['ana@Norvo.com', false],
  ['ana@norvo.email', false],
  ['ana@norvo', false],
  ['ana@@norvo.com', false],
])('the address "%s" is valid: %s', (address, isValid) => {
  expect(customEmailValidator(new FormControl(address))).toEqual(isValid ? null : { inValidEmail: true });
});

// Each rejected password breaks a single rule; "Kelda1!", for example, has only 7 characters.
test.each([
  ['Kelda12!', true],
  ['Kelda1!', false],
  ['kelda12!', false],
  ['KELDA12!', false],
  ['Keldaab!', false],
  ['Kelda123', false],
  ['Kelda 12!', false],
  ['Keldá12!', false],
])('the password "%s" is strong enough: %s', (password, isStrong) => {
  expect(passwordValidator(new FormControl(password))).toEqual(isStrong ? null : { weakPassword: true });
});

test('rejects a value that consists of spaces', () => {
  expect(noWhitespaceValidator(new FormControl('  '))).toEqual({ whitespace: true });
  expect(noWhitespaceValidator(new FormControl(' a '))).toBeNull();
});

test('checks a field by the rules that the back end sends', () => {
  const errorsOf = (value: string) =>
    Object.keys(
      new FormControl(value, getFormValidatorsFromTemplateApi({ required: true, maxLength: '4' })).errors ?? {},
    );
  expect([errorsOf(''), errorsOf('1234'), errorsOf('12345')]).toEqual([['required'], [], ['maxlength']]);
  // A limit of null or 0 must add no validator, since a maximum length of 0 would reject every
  // text.
  expect(getFormValidatorsFromTemplateApi({ required: false, minLength: null, maxLength: 0 })).toEqual([]);
});

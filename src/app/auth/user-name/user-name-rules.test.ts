/*
 * Runs the validators on one typed text per case and compares the names of the errors they report.
 */
import { FormControl } from '@angular/forms';
import type { CountryCode } from '@core/names/countries';
import { expect, test } from 'vitest';
import { userNameValidators } from './user-name-rules';

// The same ten digits pass in PY but fail in CO with `pattern`, because 0 followed by a digit is
// accepted where `writesZeroBeforePhone` is set.
test.each<[string, CountryCode, string | undefined]>([
  ['88887777', 'NI', undefined],
  ['0981555444', 'PY', undefined],
  ['0981555444', 'CO', 'pattern'],
  ['+50588887777', 'NI', 'inValidEmail'],
  ['8888 7777', 'NI', 'inValidEmail'],
  ['Ana.perez@kelda.test', 'NI', undefined],
  ['ana@Kelda.test', 'NI', 'inValidEmail'],
  ['888', 'NI', 'minlength'],
  ['', 'NI', 'required'],
])('the user name "%s" in %s has the error %s', (userName, country, error) => {
  const control = new FormControl(userName, userNameValidators(country, { required: true, minLength: '7' }));
  expect(Object.keys(control.errors ?? {})).toEqual(error ? [error] : []);
});

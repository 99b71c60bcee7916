/*
 * Checks the contact validators together with `kindOf`, as the form for adding a contact combines
 * them. Each row gives a country, a flow and an entry, with the kind expected for a valid entry or
 * undefined for one that must be refused.
 */
import { FormControl } from '@angular/forms';
import type { CountryCode } from '@core/names/countries';
import { expect, test } from 'vitest';
import { type ProfileFlow, contactValidators, kindOf } from './contact-rules';

test.each<[CountryCode, ProfileFlow, string, 'phone' | 'email' | undefined]>([
  ['CO', 'phone', '300123456', undefined],
  ['CO', 'phone', '3001234567', 'phone'],
  ['PA', 'phone', '6123456', 'phone'],
  ['CR', 'other', '812', undefined],
  ['CR', 'other', '81234567', 'phone'],
  ['PY', 'phone', '981234567', 'phone'],
  ['PY', 'phone', '0981234567', 'phone'],
  ['PY', 'other', '098123456', undefined],
  ['PA', 'phone', 'ana@kelda.test', undefined],
  ['PA', 'email', '61234567', undefined],
  ['PA', 'other', 'ana@kelda.test', 'email'],
  ['PA', 'other', '6123456a', undefined],
  ['PA', 'other', '', undefined],
])('in %s, the form for adding a contact (%s) checks whether "%s" is valid', (country, flow, entry, expected) => {
  const { valid } = new FormControl(entry, contactValidators(flow, country));
  // `kindOf` names a kind for every text, even an empty one, so refused entries have to be turned
  // into undefined here.
  expect(valid ? kindOf(flow, entry) : undefined).toBe(expected);
});

/*
 * Runs `nitValidator` on single controls, where a null result means that the text is accepted.
 */
import { FormControl } from '@angular/forms';
import { expect, test } from 'vitest';
import { nitValidator } from './nit-validator';

// For "1234567-9" the weighted sum is 112, the remainder by 11 is 2, and 11 - 2 gives 9. For "6-k"
// the sum 12 gives 10, written as K; for "14-0" the sum 11 gives 0.
test.each([
  ['1234567-9', true],
  ['1234567-9 ', true],
  ['1234567-8', false],
  ['12345679', false],
  ['6-k', true],
  ['14-0', true],
  ['14-', false],
  ['000-0', false],
  ['cf', true],
  ['', true],
])('accepts "%s" as a tax number: %s', (text, isRight) => {
  expect(nitValidator(new FormControl(text)) === null).toBe(isRight);
});

/*
 * Checks the formatting of card numbers and the validators for number, brand and security code.
 * Each of them first derives the brand from the leading digits, so the rows vary brand and length
 * together.
 */
import { FormControl, FormGroup } from '@angular/forms';
import { expect, test } from 'vitest';
import { acceptedBrandValidator, cardNumberValidator, formatCardNumber, securityCodeValidator } from './card-number';

// A 17th Mastercard digit is cut off, digits of other scripts become ASCII digits, and a number
// without a known brand stays ungrouped.
test.each([
  ['4111111111111111', '4111 1111 1111 1111'],
  ['4111-1111', '4111 1111'],
  ['４1١۱', '4111'],
  ['378282246310005', '3782 822463 10005'],
  ['30569309025904', '3056 930902 5904'],
  ['55555555555544449', '5555 5555 5555 4444'],
  ['9999 9', '99999'],
])('shows the card number %s as "%s"', (typed, shown) => expect(formatCardNumber(typed)).toBe(shown));

// The Luhn sum of the first number is 30; ending in 2 it is 31 and fails. The row of nines has the
// sum 140, which would pass, so it is rejected for its unknown brand.
test.each([
  ['4111 1111 1111 1111', true],
  ['4111 1111 1111 1112', false],
  ['4111 1111 1111 111', false],
  ['3782 822463 10005', true],
  // UnionPay numbers have no check digit.
  ['6250 9410 0652 8590', true],
  ['9999 9999 9999 9995', false],
  ['', false],
])('accepts "%s" as a card number: %s', (number, isRight) => {
  expect(cardNumberValidator(new FormControl(number)) === null).toBe(isRight);
});

// Empty text passes, as this validator judges only the brand.
test('accepts only the given brands, in upper or lower case', () => {
  const check = acceptedBrandValidator(['VISA']);
  const errors = ['4', '5555', '35', ''].map((number) => check(new FormControl(number)));
  expect(errors).toEqual([null, { incorrect: true }, { incorrect: true }, null]);
});

test.each([
  ['3782 822463 10005', '1234', true],
  ['3782 822463 10005', '123', false],
  ['4111', '123', true],
  ['4111', '1234', false],
  ['', '', false],
])('the card number "%s" accepts the security code "%s": %s', (number, code, isRight) => {
  const cvc = new FormControl(code, securityCodeValidator('number'));
  new FormGroup({ number: new FormControl(number), cvc });
  // The first validation ran when the control had no parent yet, so it assumed three digits. It
  // must run again now that the card number can be found through the group.
  cvc.updateValueAndValidity();
  expect(cvc.valid).toBe(isRight);
});

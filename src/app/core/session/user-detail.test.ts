/*
 * Pins how full names are split: repeated spaces collapse, and an empty or undefined name fills
 * both fields with "usuario".
 */
import { expect, test } from 'vitest';
import { getFirstAndLastName } from './user-detail';

test.each([
  ['Ana', 'Ana', 'usuario'],
  ['Ana María  López', 'Ana', 'María López'],
  ['', 'usuario', 'usuario'],
  [undefined, 'usuario', 'usuario'],
])('splits the name "%s"', (fullName, firstName, lastName) => {
  expect(getFirstAndLastName(fullName)).toEqual({ firstName, lastName });
});

/*
 * Checks that a missing account list still yields every analytics property, each empty.
 */
import { expect, test } from 'vitest';
import { manipulateCountryMobileAccounts } from './account-traits';

test('returns an empty list for each property if there are no accounts', () => {
  expect(Object.values(manipulateCountryMobileAccounts(undefined))).toEqual(Array(8).fill([]));
});

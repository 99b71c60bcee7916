import { expect, test } from 'vitest';
import { manipulateCountryMobileAccounts } from './account-traits';

test('without a list every property has an empty one', () => {
  expect(Object.values(manipulateCountryMobileAccounts(undefined))).toEqual(Array(8).fill([]));
});

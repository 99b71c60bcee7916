import { expect, test } from 'vitest';
import type { UserAccount } from '../records/account';
import { manipulateCountryMobileAccounts, manipulateHomeAccounts } from './account-traits';

test('the older lists leave out accounts of other countries', () => {
  const accounts: UserAccount[] = [
    { homeid: 'h1', contractNumber: 'c1' },
    { homeid: 'h2', contract: 'c2', contractNumber: 'c3', country: 'GT' },
    { homeid: 'h4', country: 'CO' },
  ];
  expect(manipulateHomeAccounts(accounts, 'GT')).toMatchObject({ homeId: ['h1', 'h2'], contractId: ['c1', 'c2'] });
});

test('without a list every property has an empty one', () => {
  expect(Object.values(manipulateCountryMobileAccounts(undefined))).toEqual(Array(8).fill([]));
});

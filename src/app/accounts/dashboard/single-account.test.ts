/*
 * Checks `accountToOpen` with a table of cases: two in which the only account is returned, and
 * five in which a single condition keeps the list open.
 */
import { expect, test } from 'vitest';
import type { UserAccount } from '@core/records/account';
import { accountToOpen } from './single-account';

const line: UserAccount = { businessUnit: 'mobile', msisdn: '700' };
const convergent: UserAccount = { businessUnit: 'convergent', billingAccountId: '900' };

// Each row holds the end of the test's name, the accounts, `staysOnList` and the expected result.
test.each<[string, UserAccount[], boolean, UserAccount | undefined]>([
  ['the user’s only line', [line], false, line],
  ['the user’s only convergent account', [convergent], false, convergent],
  ['nothing if the user wants to see the list', [line], true, undefined],
  ['nothing if the account is under maintenance', [{ ...line, maintenanceMode: true }], false, undefined],
  ['nothing if the account is of an unknown kind', [{ billingAccountId: '900' }], false, undefined],
  ['nothing if the user has two accounts', [line, convergent], false, undefined],
  ['nothing if the user has no account', [], false, undefined],
])('accountToOpen returns %s', (_, accounts, staysOnList, expected) => {
  // `toBe` compares identity, so the function must return the very object from the list, not a
  // copy.
  expect(accountToOpen(accounts, staysOnList)).toBe(expected);
});

import { expect, test } from 'vitest';
import type { UserAccount } from '@core/records/account';
import { accountToOpen } from './single-account';

const line: UserAccount = { businessUnit: 'mobile', msisdn: '700' };
const convergent: UserAccount = { businessUnit: 'convergent', billingAccountId: '900' };

test.each<[string, UserAccount[], boolean, UserAccount | undefined]>([
  ['a line', [line], false, line],
  ['a convergent account', [convergent], false, convergent],
  ['a line, if the user wants to see the list', [line], true, undefined],
  ['a line under maintenance', [{ ...line, maintenanceMode: true }], false, undefined],
  ['an account of an unknown kind', [{ billingAccountId: '900' }], false, undefined],
  ['one account of two', [line, convergent], false, undefined],
  ['no account', [], false, undefined],
])('accountToOpen decides whether to open %s at once', (_, accounts, staysOnList, expected) => {
  expect(accountToOpen(accounts, staysOnList)).toBe(expected);
});

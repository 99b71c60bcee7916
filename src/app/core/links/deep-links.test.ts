import { expect, test } from 'vitest';
import type { UserAccount } from '../records/account';
import { linkQueryOf } from './link-query';
import { accountOf, deepLinkOf, isRefused } from './deep-links';

const line = (billingType: string, msisdn: string): UserAccount => ({ businessUnit: 'mobile', billingType, msisdn });
const prepaid = line('prepaid', '701');
const hybrid = line('HIB', '702');
const postpaid = line('pospago', '703');
const convergent: UserAccount = { businessUnit: 'convergent', billingAccountId: '900' };
const home: UserAccount = { businessUnit: 'home', billingAccountId: '901' };
const closed: UserAccount = { ...postpaid, maintenanceMode: true };
const all = [prepaid, closed, hybrid, postpaid, convergent, home];
/** Line with the same number as the home account. */
const namesake = line('pospago', '901');

test.each<[string, string, UserAccount[], UserAccount | undefined]>([
  ['/mobile/consumptions', '', all, prepaid],
  ['/mobile/billing', '', all, hybrid],
  ['/mobile/billing', '', [prepaid, home], undefined],
  ['/mobile/billing', '', [prepaid], prepaid],
  ['/mobile/subscription', '', all, hybrid],
  ['/mobile/billing', 'msisdn=703', all, postpaid],
  ['/mobile/billing', 'msisdn=799', all, undefined],
  ['/mobile/services', 'billingType=pospago', all, postpaid],
  ['/home/billing', '', all, home],
  ['/home/billing', '', [prepaid, convergent], convergent],
  ['/home/billing', 'billingAccount=900', all, convergent],
  ['/home/billing', '', [prepaid], undefined],
  ['/home/billing', 'msisdn=901', [namesake, home], home],
  ['/mobile/billing/pay', 'msisdn=901', [home, namesake], namesake],
  ['/home/billing/pay', '', all, home],
])('the link %s?%s opens the account in its query, or the first suitable one', (path, query, accounts, expected) => {
  const link = deepLinkOf(path);
  expect(link && accountOf(link, linkQueryOf(`?${query}`), accounts)).toBe(expected);
});

test.each([
  ['/home/balances', postpaid, true],
  ['/mobile/balances', postpaid, false],
  ['/mobile/billing', prepaid, true],
  ['/mobile/billing', hybrid, false],
  ['/home/balances', home, true],
  ['/home/billing', home, false],
  ['/mobile/billing/pay', prepaid, true],
  ['/home/consumptions', home, true],
])('the link %s with the account %o is refused: %s', (path, account, expected) => {
  const link = deepLinkOf(path);
  expect(link && isRefused(link, account)).toBe(expected);
});

test('only deep links to the premium services may have one more path segment', () => {
  expect(
    ['/mobile/premium/12', '/mobile/premium/1/2', '/mobile/services/12'].map((path) => deepLinkOf(path)?.deepLinkUrl),
  ).toEqual(['/mobile/premium', undefined, undefined]);
});

test.each(['/', '/Mobile/billing', '/mobile/billing/', '/movil/facturacion', '//other.test/mobile/billing'])(
  '%s is no deep link',
  (path) => expect(deepLinkOf(path)).toBeUndefined(),
);

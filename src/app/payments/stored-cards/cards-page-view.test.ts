/*
 * Runs `cardsPageView` for a mobile and a home account and compares the whole record, so a
 * property that belongs to the other kind of account fails the test.
 */
import { expect, test } from 'vitest';
import type { UserAccount } from '@core/records/account';
import { cardsPageView } from './cards-page-view';

/**
 * Merged into both accounts below, because the customer properties don't depend on the kind of
 * account.
 */
const owner = { customerAccountId: 'C-1', partyType: 'individual' } as const;
const line: UserAccount = { businessUnit: 'mobile', msisdn: '507611', billingType: 'prepago', billingAccountId: 'B-1' };
/**
 * The account number equals the contract here, so this row can't tell `home_id` and `contract_id`
 * apart.
 */
const home: UserAccount = { businessUnit: 'convergent', accountNumber: '900100', billingAccountId: '900100' };

test.each([
  [line, { business_category: 'mobile', msisdn: '507611', plan_type: 'prepago', mobile_contract_id: 'B-1' }, 'mobile'],
  [
    home,
    { business_category: 'home', home_id: '900100', contract_id: '900100', home_contract_id: '900100' },
    'convergent',
  ],
])('describes the account in the page view of its cards (%#)', (account, expected, plan_category) => {
  expect(cardsPageView({ ...account, ...owner })).toEqual({
    name: 'Stored Card Page',
    ...expected,
    plan_category,
    customer_account_id: 'C-1',
    party_type: 'individual',
  });
});

/*
 * Checks the analytics records that are built from a user's accounts. The fixtures are two lines,
 * a home account and a convergent account, which the tests combine in different orders and states.
 * The convergent account is the special case: it counts as a home account in the identify record,
 * but its id is left out of "Services Loaded".
 */
import { describe, expect, test } from 'vitest';
import type { UserAccount } from '../records/account';
import { identifyRecordOf, servicesLoadedFields, userRecordOf } from './linked-accounts-analytics';

const lines: UserAccount[] = ['701', '702'].map((msisdn) => ({
  businessUnit: 'mobile',
  msisdn,
  billingAccountId: `M${msisdn}`,
}));
const home: UserAccount = { businessUnit: 'home', billingAccountId: '900' };
const convergent: UserAccount = { businessUnit: 'convergent', billingAccountId: '901' };
/**
 * Returns a copy, so the shared fixtures stay open for the other cases.
 */
const closed = (account: UserAccount) => ({ ...account, maintenanceMode: true });

test('the identify record lists lines before home accounts, whatever their order', () => {
  const user = { norvo_id: 'u1', uuid: 'u1', user_name: 'Ana Morales', email: 'ana@kelda.test' };
  const documents = { totalAccountDocumentAssociated: null, hasVerifiedDocument: null };
  const place = { country: 'CO', currency: 'COP' } as const;
  // The home account comes first in the input, yet both lines must precede it in
  // `business_category`.
  const { userId, traits } = identifyRecordOf(user, [home, ...lines, convergent], documents, place);
  expect(userId).toBe('u1');
  expect(traits).toMatchObject({
    msisdn: ['701', '702'],
    home_id: ['900', '901'],
    business_category: ['mobile', 'mobile', 'home', 'convergent'],
    count_mobile_accounts: 2,
    count_home_accounts: 2,
    registration_date: '',
    currency: 'COP',
    hasVerifiedDocument: null,
  });
});

// The first two values are below 1e11, so they count as seconds and are multiplied by 1000. The
// third is already in milliseconds. The last isn't a number, so it is passed on as a date string.
test.each([1798889000, '1798889000', 1798889000_000, '2027-01-02T11:23:20Z'])(
  'the registration date is the time of the sign-in, which the back end sends as %o',
  (created) => {
    const user = { norvo_id: 'u1', uuid: 'u1', user_name: 'Ana', email: '', created };
    const { traits } = userRecordOf(user, { country: 'CO', currency: 'COP' }, 'Kelda-CO-web');
    expect(Date.parse(String(traits['registration_date']))).toBe(1798889000_000);
  },
);

describe('the analytics event "Services Loaded"', () => {
  test('contains the categories of convergent accounts, but not their ids', () => {
    // The contract `K-1` replaces the id 900 in `contract_id`, while `linked_homeids` keeps 900.
    expect(servicesLoadedFields([...lines, { ...home, contract: 'K-1' }, convergent])).toMatchObject({
      linked_homeids: ['900'],
      contract_id: ['K-1'],
      mobile_contract_id: ['M701', 'M702'],
      plan_category: ['mobile', 'mobile', 'home', 'convergent'],
      business_category: ['mobile', 'mobile', 'home', 'convergent'],
    });
  });

  // One closed account is enough to list its whole group: in the second case only 702 is closed,
  // but 701 is reported too. A closed convergent account belongs to neither group, so the category
  // stays empty.
  test.each<[UserAccount[], string, string[], string[]]>([
    [[...lines, home], '', [], []],
    [[lines[0], closed(lines[1]), home], 'mobile', ['701', '702'], []],
    [[lines[0], closed(home)], 'home', [], ['900']],
    [[closed(lines[0]), closed(home)], 'both', ['701'], ['900']],
    [[closed(convergent)], '', [], []],
  ])('contains the accounts under maintenance: case %#', (accounts, category, msisdns, homeIds) => {
    expect(servicesLoadedFields(accounts)).toMatchObject({
      maintenance_business_category: category,
      maintenance_linked_msisdns: msisdns,
      maintenance_linked_homeids: homeIds,
    });
  });
});

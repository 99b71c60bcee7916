/*
 * Turns a list of accounts into columns for analytics. Each exported function filters the accounts
 * by kind and gives `traits` one reader per property; `traits` applies every reader to every
 * remaining account.
 */
import type { UserAccount } from '../records/account';
import { isHomeAccountCheck, isMobileAccountCheck } from './account-rules';

/**
 * Functions that convert the user's accounts for analytics: each property becomes a list with one entry per account.
 */
type Accounts = readonly UserAccount[] | undefined;
type Trait = string | null | undefined;
type Traits<Name extends string> = Record<Name, Trait[]>;

function traits<Name extends string>(
  accounts: Accounts,
  sources: Record<Name, (account: UserAccount) => Trait>,
): Traits<Name> {
  const columns = Object.entries<(account: UserAccount) => Trait>(sources);
  // Missing values stay in the list as null or undefined, so the same index means the same account
  // in every column. Two lines of which only the first has a plan id give `planId: ['p1',
  // undefined]`.
  return Object.fromEntries(columns.map(([name, read]) => [name, (accounts ?? []).map(read)])) as Traits<Name>;
}

const owner = {
  customer_account_id: (account: UserAccount) => account.customerAccountId,
  party_type: (account: UserAccount) => account.partyType,
};

export function manipulateCountryMobileAccounts(accounts: Accounts) {
  return traits(accounts?.filter(isMobileAccountCheck), {
    msisdn: (account) => account.msisdn,
    planType: (account) => account.billingType,
    planId: (account) => account.planId,
    planName: (account) => account.planName,
    plan_category: (account) => account.businessUnit,
    mobile_contract_id: (account) => account.billingAccountId,
    ...owner,
  });
}

export function manipulateCountryHomeAccounts(accounts: Accounts) {
  // Convergent accounts pass this filter, too; `plan_category` tells them from plain home
  // accounts.
  return traits(accounts?.filter(isHomeAccountCheck), {
    // Three property names carry the same billing account id.
    homeId: (account) => account.billingAccountId,
    contractId: (account) => account.billingAccountId,
    home_contract_id: (account) => account.billingAccountId,
    plan_category: (account) => account.businessUnit,
    ...owner,
  });
}

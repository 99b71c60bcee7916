/*
 * Turns an account into the property sets that analytics events, page views and order events
 * carry. Home accounts and mobile lines get different id properties, so the functions first
 * classify the account with the shared account rules and then build the matching object. The
 * functions keep no state and leave the account unchanged. Page views have their own
 * classification, in which prepaid takes precedence over home.
 */
import {
  getPlantypeInfo,
  getSelectedAccountPlanType,
  isHomeAccountCheck,
  isMobileAccountCheck,
} from '../accounts/account-rules';
import { type CountryCode, countryRules } from '../names/countries';
import type { UserAccount } from '../records/account';
import type { Properties } from './track-records';

/** Returns the properties that describe an account in events. */
export function accountProperties(account: UserAccount): Properties {
  const owner = { customer_account_id: account.customerAccountId, party_type: account.partyType };
  if (isHomeAccountCheck(account)) {
    return {
      contract_id: account.billingAccountId,
      home_id: account.homeid,
      business_category: 'home',
      plan_type: homePlanType(account),
      plan_category: account.businessUnit,
      home_contract_id: account.billingAccountId,
      ...owner,
    };
  }
  // Every account that fails the home check is described as mobile. The account number replaces
  // the contract only if that is null or undefined, so an empty contract is kept.
  return {
    msisdn: account.msisdn,
    business_category: 'mobile',
    plan_type: getSelectedAccountPlanType(account),
    plan_category: account.businessUnit ?? 'mobile',
    mobile_contract_id: account.billingAccountId ?? account.accountNumber,
    ...owner,
  };
}

/** Returns the kind of account that decides the name and the properties of a tab's page view. */
export function pageKindOf(account: UserAccount): 'home' | 'prepaid' | 'other' {
  // This test must come first: an account whose plan type is Prepaid counts as prepaid even if it
  // also passes the home check.
  if (getSelectedAccountPlanType(account) === 'Prepaid') return 'prepaid';
  return isHomeAccountCheck(account) ? 'home' : 'other';
}

/** Returns the properties that describe an account in page views. */
export function pageProperties(account: UserAccount, country: CountryCode): Properties {
  const { billingAccountId: contract, msisdn, customerAccountId, partyType } = account;
  const kind = pageKindOf(account);
  const owner = { customer_account_id: customerAccountId, party_type: partyType };
  if (kind === 'home') {
    const place = { business_category: 'home', plan_category: 'home' };
    return { ...place, plan_type: homePlanType(account), contract_id: contract, home_contract_id: contract, ...owner };
  }
  // Only kind `other` reaches `linePlanType`, which has no case for prepaid lines and would call
  // them Postpaid in countries without a unified back end.
  const plan_type = kind === 'prepaid' ? 'Prepaid' : linePlanType(account, country);
  return {
    msisdn,
    business_category: 'mobile',
    plan_category: 'mobile',
    plan_type,
    mobile_contract_id: contract,
    ...owner,
  };
}

/** Returns the properties that describe an account in events of purchases and payments. */
export function orderAccountProperties(account: UserAccount): Properties {
  const { billingAccountId: contract, msisdn } = account;
  // `||` also skips empty texts, so an empty contract falls back to the account's id. Only
  // `plan_id` is capitalised: contract `b12` gives `B12` there but stays `b12` in the contract
  // properties. An account that fails the mobile check gets the home properties, with the contract
  // as `home_id` too.
  return {
    plan_type: getPlantypeInfo(account),
    plan_id: capitalised(contract || account.id),
    plan_name: capitalised(account.planName || account.name),
    business_category: account.businessUnit,
    customer_account_id: account.customerAccountId,
    party_type: account.partyType,
    ...(isMobileAccountCheck(account)
      ? { msisdn, mobile_contract_id: contract }
      : { home_id: contract, contract_id: contract }),
  };
}

/**
 * Ignores case, so `TEMP` gives `temp`. Any other billing type, or none, gives `Home`.
 */
function homePlanType(account: UserAccount): 'temp' | 'Home' {
  return account.billingType?.toLowerCase() === 'temp' ? 'temp' : 'Home';
}

/** Returns the properties that describe a business customer, and the user's role in the business. */
export function businessProperties(account: UserAccount | undefined): Properties {
  if (!account) return {};
  return {
    b2b_user_role: account.b2bUserRole,
    b2b_segment: account.segment,
    verification_status: account.partyRole,
  };
}

/**
 * In unified countries the billing type is passed on as it is, even if missing. Elsewhere only the
 * exact plan type `HYB` gives `Hybrid`, and everything else, including a missing plan type, counts
 * as `Postpaid`.
 */
function linePlanType(account: UserAccount, country: CountryCode): string | null | undefined {
  if (countryRules[country].unified) return account.billingType;
  return account.planType === 'HYB' ? 'Hybrid' : 'Postpaid';
}

/**
 * Changes the first character only, so `plan Max` becomes `Plan Max`. Missing text becomes an
 * empty string, not undefined.
 */
function capitalised(text: string | null | undefined): string {
  return text ? text.charAt(0).toUpperCase() + text.slice(1) : '';
}

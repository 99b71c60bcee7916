import { getSelectedAccountPlanType, isHomeAccountCheck } from '../accounts/account-rules';
import type { UserAccount } from '../records/account';
import type { Properties } from './track-records';

/** How events describe an account. */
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
  return {
    msisdn: account.msisdn,
    business_category: 'mobile',
    plan_type: getSelectedAccountPlanType(account),
    plan_category: account.businessUnit ?? 'mobile',
    mobile_contract_id: account.billingAccountId ?? account.accountNumber,
    ...owner,
  };
}

export function homePlanType(account: UserAccount): 'temp' | 'Home' {
  return account.billingType?.toLowerCase() === 'temp' ? 'temp' : 'Home';
}

/** What events say of a business customer and of the user's role there. */
export function businessProperties(account: UserAccount | undefined): Properties {
  if (!account) return {};
  return {
    b2b_user_role: account.b2bUserRole,
    b2b_segment: account.segment,
    verification_status: account.partyRole,
  };
}

import { isMobileAccountCheck } from '@core/accounts/account-rules';
import type { PageRecord } from '@core/analytics/track-records';
import type { UserAccount } from '@core/records/account';

/**
 * Returns the page view of the stored cards. It describes the account by other properties than the page view of a tab
 * (`pageProperties`).
 */
export function cardsPageView(account: UserAccount): PageRecord {
  const { billingAccountId: contract, businessUnit, customerAccountId, partyType } = account;
  return {
    name: 'Stored Card Page',
    ...(isMobileAccountCheck(account)
      ? {
          business_category: 'mobile',
          msisdn: account.msisdn,
          plan_type: account.billingType,
          mobile_contract_id: contract,
        }
      : {
          business_category: 'home',
          home_id: account.accountNumber,
          contract_id: contract,
          home_contract_id: contract,
        }),
    plan_category: businessUnit,
    customer_account_id: customerAccountId,
    party_type: partyType,
  };
}

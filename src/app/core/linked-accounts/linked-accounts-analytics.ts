import type { IdentifyRecord, Properties } from '../analytics/track-records';
import { getFormattedDate } from '../format/dates';
import type { CountryCode } from '../names/countries';
import type { UserAccount, UserDetails } from '../records/account';
import type { DocumentSummary } from '../session/user-info.service';
import { isMobileAccountCheck } from '../accounts/account-rules';
import { manipulateCountryHomeAccounts, manipulateCountryMobileAccounts } from '../accounts/account-traits';

interface CountryTraits {
  country: CountryCode;
  currency: string | undefined;
}

/**
 * Returns the analytics record that identifies the user, with all accounts. Lists that contain both lines and home
 * accounts begin with the lines.
 */
export function identifyRecordOf(
  user: UserDetails,
  accounts: readonly UserAccount[],
  documents: DocumentSummary | undefined,
  place: CountryTraits,
): IdentifyRecord {
  const lines = manipulateCountryMobileAccounts(accounts);
  const homes = manipulateCountryHomeAccounts(accounts);
  return {
    userId: user.uuid,
    traits: {
      norvo_id: user.uuid,
      user_name: user.user_name,
      email: user.email,
      home_id: homes.homeId,
      contract_id: homes.contractId,
      msisdn: lines.msisdn,
      plan_type: lines.planType,
      plan_id: lines.planId,
      plan_name: lines.planName,
      ...place,
      registration_date: signInTimeOf(user),
      count_home_accounts: homes.homeId.length,
      count_mobile_accounts: lines.msisdn.length,
      business_category: [...lines.plan_category, ...homes.plan_category],
      home_contract_id: homes.home_contract_id,
      mobile_contract_id: lines.mobile_contract_id,
      customer_account_id: [...lines.customer_account_id, ...homes.customer_account_id],
      party_type: [...lines.party_type, ...homes.party_type],
      ...documents,
    },
  };
}

/**
 * Returns the analytics record that identifies the user, without their accounts. `source` is the name of the app in
 * analytics events.
 */
export function userRecordOf(user: UserDetails, place: CountryTraits, source: string): IdentifyRecord {
  return {
    userId: user.uuid,
    traits: {
      norvo_id: user.uuid,
      user_name: user.user_name,
      email: user.email,
      registration_date: signInTimeOf(user),
      ...place,
      segment_source_name: source,
    },
  };
}

/**
 * Returns the time of the sign-in, which analytics calls the registration date. The back end sends it in seconds, as in
 * the claims of a token, in milliseconds or as a date.
 */
function signInTimeOf({ created = '' }: UserDetails): string {
  const time = Number(created);
  if (!time) return getFormattedDate(created);
  const isInSeconds = time < 1e11;
  return getFormattedDate(isInSeconds ? time * 1000 : time);
}

/**
 * Returns the analytics record that is sent when the user's accounts change. It describes the user, but contains no
 * accounts, only how many lines and home accounts there were before the change.
 */
export function changeRecordOf(
  user: UserDetails,
  accounts: readonly UserAccount[],
  place: CountryTraits,
  source: string,
): IdentifyRecord {
  const lines = accounts.filter(isMobileAccountCheck).length;
  const { userId, traits } = userRecordOf(user, place, source);
  return {
    userId,
    traits: {
      ...traits,
      count_home_accounts: accounts.length - lines,
      count_mobile_accounts: lines,
    },
  };
}

/**
 * Returns the properties of the analytics event "Services Loaded", which is sent when the user's accounts have been
 * loaded. Its lists of home accounts leave out accounts of the type "convergent".
 */
export function servicesLoadedFields(accounts: readonly UserAccount[]): Properties {
  const lines = accounts.filter(isMobileAccountCheck);
  const homes = accounts.filter((account) => account.businessUnit === 'home');
  const areClosed = (some: UserAccount[]) => some.some((account) => account.maintenanceMode);
  const homeIds = homes.map((account) => account.billingAccountId);
  const msisdns = lines.map((account) => account.msisdn);
  const categories = accounts.map((account) => account.businessUnit);
  return {
    linked_msisdns: msisdns,
    contract_id: homes.map((account) => account.contract || account.billingAccountId),
    linked_homeids: homeIds,
    plan_category: categories,
    b2b_user_role: accounts.map((account) => account.b2bUserRole),
    home_contract_id: homeIds,
    mobile_contract_id: lines.map((account) => account.billingAccountId),
    customer_account_id: accounts.map((account) => account.customerAccountId),
    party_type: accounts.map((account) => account.partyType),
    verification_status: accounts.map((account) => account.partyRole),
    maintenance_linked_homeids: areClosed(homes) ? homeIds : [],
    maintenance_linked_msisdns: areClosed(lines) ? msisdns : [],
    maintenance_business_category: closedCategory(areClosed(homes), areClosed(lines)),
    business_category: categories,
  };
}

function closedCategory(homes: boolean, lines: boolean): 'both' | 'mobile' | 'home' | '' {
  if (homes && lines) return 'both';
  return lines ? 'mobile' : homes ? 'home' : '';
}

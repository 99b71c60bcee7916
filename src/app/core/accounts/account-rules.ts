import type { AccountType, PlanKind } from '../names/accounts';
import { MAINTENANCE_MESSAGE_CHAR_LIMIT } from '../names/limits';
import { isPlanWord } from '../names/plan-types';
import { RouteNames } from '../names/routes';
import type { UserAccount } from '../records/account';

/** Rules that depend only on the record of an account. `AccountsService` applies them to the selected account. */

type Account = UserAccount | undefined;
type Word = string | null | undefined;

/** Tells whether the account is a home account. "convergent" means home and mobile services in one contract. */
export function isHomeAccountCheck(account: Account): boolean {
  return account?.businessUnit === 'home' || account?.businessUnit === 'convergent';
}

export function isMobileAccountCheck(account: Account): boolean {
  return account?.businessUnit === 'mobile';
}

/**
 * Returns the business unit of an account. If it is missing or unknown, the account counts as a mobile line, although
 * `accountTypeOf` then treats it as a home account.
 */
export function getBusinessUnit(account: Account): AccountType {
  return isHomeAccountCheck(account) ? 'home' : 'mobile';
}

export function accountTypeOf(account: Account): AccountType | undefined {
  if (!account) return undefined;
  return isMobileAccountCheck(account) ? 'mobile' : 'home';
}

/** Returns the number by which the back ends identify the account. */
export function accountNumberOf(account: Account): string {
  return (isMobileAccountCheck(account) ? account?.msisdn : account?.billingAccountId) ?? '';
}

export function getUpdatedSelectedAccount(account: UserAccount): UserAccount {
  return { ...account, accountNumber: accountNumberOf(account) };
}

/**
 * Returns the kind of plan as the back end writes it: the billing type of a line, or the business unit of a home
 * account.
 */
export function getPlanType(account: Account): string {
  return (isHomeAccountCheck(account) ? account?.businessUnit : account?.billingType) ?? '';
}

function planKindOfWord(word: Word): PlanKind {
  const kinds = ['hybrid', 'prepaid', 'postpaid'] as const;
  return kinds.find((kind) => isPlanWord(kind, word)) ?? 'home';
}

export function planKindOf(account: Account): PlanKind {
  return planKindOfWord(getPlanType(account));
}

export function isTemporary(account: Account): boolean {
  return account?.billingType?.toLowerCase() === 'temp';
}

/** Returns the kind of account that the app sends when it requests the account's template. */
export function planKindForTemplate(account: Account): PlanKind | 'temp' {
  return isTemporary(account) ? 'temp' : planKindOfWord(account?.billingType);
}

/** Returns the first part of the routes to the tabs of an account of this kind. */
export function getTypeRoute(kind: PlanKind): 'movil' | 'residencial' {
  return kind === 'home' ? RouteNames.homeTabs : RouteNames.mobileTabs;
}

export type ClientType = 'PREPAID_HOME' | 'temp' | 'HOME' | 'PREPAID' | 'POSTPAID_MOBILE' | 'HYBRID' | '';

function isPrepaidHomeAccount(accountType: string | undefined, billingType: Word): boolean {
  return accountType?.toLowerCase() === 'home' && billingType === 'prepaid';
}

/** Returns the kind of customer in the words that the survey service uses. */
export function getClientType(accountType: string | undefined, billingType: Word): ClientType {
  if (accountType?.toLowerCase() === 'home') {
    if (isPlanWord('prepaid_home', billingType) || isPrepaidHomeAccount(accountType, billingType))
      return 'PREPAID_HOME';
    return billingType?.toLowerCase() === 'temp' ? 'temp' : 'HOME';
  }
  const clients = { prepaid: 'PREPAID', postpaid: 'POSTPAID_MOBILE', hybrid: 'HYBRID', home: '' } as const;
  return clients[planKindOfWord(billingType)];
}

/** Returns the plan type for analytics. For a mobile line, this is the word that the back end uses. */
export function getPlantypeInfo(account: Account): string {
  if (isHomeAccountCheck(account)) return account?.billingType === 'temp' ? 'temp' : 'Home';
  const word = account?.billingType || account?.planType || '';
  return word.charAt(0).toUpperCase() + word.slice(1);
}

/** Returns the plan type of a mobile line for analytics. */
export function getSelectedAccountPlanType(account: Account): 'Prepaid' | 'Hybrid' | 'Postpaid' {
  const word = account?.billingType ?? '';
  if (['PRE', 'PREPAGO', 'prepaid'].includes(word)) return 'Prepaid';
  return ['HIB', 'HYB', 'hybrid'].includes(word) ? 'Hybrid' : 'Postpaid';
}

/**
 * Tells whether two records stand for the same account. A line and a home account can have the same number, so their
 * kind is compared, too.
 */
export function isSameAccount(one: Account, other: Account): boolean {
  return accountTypeOf(one) === accountTypeOf(other) && accountNumberOf(one) === accountNumberOf(other);
}

/** Returns the message that lists show for an account under maintenance. Empty for other accounts. */
export function maintenanceNote({ maintenanceMode, maintenanceModeMessage }: UserAccount): string {
  if (!maintenanceMode) return '';
  const message = maintenanceModeMessage ?? '';
  const cut = message.slice(0, MAINTENANCE_MESSAGE_CHAR_LIMIT);
  return cut === message ? cut : `${cut}...`;
}

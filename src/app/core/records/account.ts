import type { CountryCode } from '../names/countries';
import type { ListOf, VersionRange } from './backend';

/** Linked mobile line or home account, as the back end lists it. */
export interface UserAccount {
  /** Kind of account. "convergent" (home and mobile services in one contract) counts as a home account. */
  businessUnit?: 'mobile' | 'home' | 'convergent' | null;
  msisdn?: string | null;
  billingAccountId?: string | null;
  /**
   * Kind of the account's plan, such as "prepago" or "hibrido" (see plan-types). "temp" marks a temporary
   * account: requests about it contain the user's id instead of the account's number.
   */
  billingType?: string | null;
  planType?: string | null;
  planId?: string | null;
  planName?: string | null;
  type?: string | null;
  customerAccountId?: string | null;
  partyType?: 'individual' | 'business' | null;
  /**
   * User's role in the account: "owner" for the user's own accounts. Accounts with another role can be removed from the
   * user's list.
   */
  partyRole?: string | null;
  /** System of the operator that holds the account. */
  sourceSystemId?: string | null;
  b2bUserRole?: string | null;
  segment?: string | null;
  /** Number of the account, as the account selector shows it. */
  displayId?: string | null;
  displayLabel?: string | null;
  accountNumber?: string | null;
  /** Id that replaces the account's number in the request paths of home accounts in Guatemala. */
  primarySubscriberId?: string | null;
  homeid?: string | null;
  /** Billing account of the home account that is linked to this mobile line. */
  linkedAccountId?: string | null;
  country?: CountryCode | null;
  /** True while the account can't be opened. `maintenanceModeMessage` says why. */
  maintenanceMode?: boolean | null;
  maintenanceModeMessage?: string | null;

  // Id and name of the plan, and contract number. Only the back ends of Colombia and Guatemala may send these fields.
  id?: string | null;
  name?: string | null;
  contract?: string | null;
}

export interface UserDetails {
  norvo_id: string;
  uuid: string;
  user_name: string;
  email: string;
  /** Time of the user's sign-in. */
  created?: string | number;
}

export interface AccountsData {
  uuid?: string | null;
  givenName?: string | null;
  familyName?: string | null;
  email?: string | null;
  authTime?: string | number | null;
  accountList?: ListOf<UserAccount>;
}

/** Message of the operator that is shown above the account list. */
export interface InfoMessage {
  show?: boolean | null;
  value?: string | null;
  /** Button of the operator's message. With the type "externalLink", it opens a page outside the app. */
  action?: { show?: boolean | null; label?: string | null; url?: string | null; type?: string | null } | null;
}

/** Template of an account: its tabs, and the widgets on each. */
export interface TabTemplate {
  data?: ListOf<TemplateTab>;
}

export interface TemplateTab {
  /** Last segment of the tab's route. */
  pageType?: string | null;
  title?: string | null;
  displayLabel?: string | null;
  class?: string | null;
  items?: ListOf<TemplateItem>;
}

export interface TemplateItem {
  /** "NativeComponent" if `data.component` names the widget. Otherwise this field itself contains the widget's name. */
  componentType?: string | null;
  data?: { component?: string | null; slug?: string | null; [field: string]: unknown } | null;
  /** Versions of the app that show the tab or widget. */
  supportedVersions?: VersionRange | null;
  [field: string]: unknown;
}

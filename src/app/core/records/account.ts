import type { CountryCode } from '../names/countries';
import type { ListOf, VersionRange } from './backend';

/** A linked mobile line or home account, as the accounts endpoint gives it. */
export interface UserAccount {
  /** Home and convergent accounts are handled as home accounts. */
  businessUnit?: 'mobile' | 'home' | 'convergent' | null;
  msisdn?: string | null;
  billingAccountId?: string | null;
  /** A plan word (see plan-types), or "temp" for an account that is addressed by the user's id. */
  billingType?: string | null;
  planType?: string | null;
  planId?: string | null;
  planName?: string | null;
  type?: string | null;
  customerAccountId?: string | null;
  partyType?: 'individual' | 'business' | null;
  /** "owner" for the user's own accounts; others can be taken off again. */
  partyRole?: string | null;
  /** Where the operator keeps the account. */
  sourceSystemId?: string | null;
  b2bUserRole?: string | null;
  segment?: string | null;
  /** The number as the account selector shows it. */
  displayId?: string | null;
  displayLabel?: string | null;
  accountNumber?: string | null;
  /** Guatemala: stands for the number in the paths of home accounts. */
  primarySubscriberId?: string | null;
  homeid?: string | null;
  /** On a mobile line: the billing account of the home account linked to it. */
  linkedAccountId?: string | null;
  country?: CountryCode | null;
  /** The account can't be opened now; the message says why. */
  maintenanceMode?: boolean | null;
  maintenanceModeMessage?: string | null;

  // Older account lists of Colombia and Guatemala.
  id?: string | null;
  name?: string | null;
  contract?: string | null;
}

export interface UserDetails {
  norvo_id: string;
  uuid: string;
  user_name: string;
  email: string;
  /** When the user signed in. */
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

/** What the operator tells the user above the account list. */
export interface InfoMessage {
  show?: boolean | null;
  value?: string | null;
  /** "externalLink" leaves the app. */
  action?: { show?: boolean | null; label?: string | null; url?: string | null; type?: string | null } | null;
}

/** The tabs of an account and the widgets on each. */
export interface TabTemplate {
  data?: ListOf<TemplateTab>;
}

export interface TemplateTab {
  /** The tab's route word. */
  pageType?: string | null;
  title?: string | null;
  displayLabel?: string | null;
  class?: string | null;
  items?: ListOf<TemplateItem>;
}

export interface TemplateItem {
  /** "NativeComponent" for the app's own widgets. */
  componentType?: string | null;
  data?: { component?: string | null; slug?: string | null; [field: string]: unknown } | null;
  /** The versions of the app that show the item. */
  supportedVersions?: VersionRange | null;
  [field: string]: unknown;
}

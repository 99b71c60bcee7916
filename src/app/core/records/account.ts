import type { CountryCode } from '../names/countries';
import type { VersionRange } from './backend';

/** A linked mobile line or home account, as the accounts endpoint gives it. */
export interface UserAccount {
  /** Home and convergent accounts are handled as home accounts. */
  businessUnit?: 'mobile' | 'home' | 'convergent';
  msisdn?: string;
  billingAccountId?: string;
  /** A plan word (see plan-types), or "temp" for an account that is addressed by the user's id. */
  billingType?: string;
  planType?: string;
  planId?: string;
  planName?: string;
  type?: string;
  customerAccountId?: string;
  partyType?: 'individual' | 'business';
  partyRole?: string;
  b2bUserRole?: string;
  segment?: string;
  /** The number as the account selector shows it. */
  displayId?: string;
  displayLabel?: string;
  accountNumber?: string;
  /** Guatemala: stands for the number in the paths of home accounts. */
  primarySubscriberId?: string;
  homeid?: string;
  /** On a mobile line: the billing account of the home account linked to it. */
  linkedAccountId?: string;
  country?: CountryCode;
  /** The account can't be opened now; the message says why. */
  maintenanceMode?: boolean;
  maintenanceModeMessage?: string;

  // Older account lists of Colombia and Guatemala.
  id?: string;
  name?: string;
  contract?: string;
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
  uuid?: string;
  givenName?: string;
  familyName?: string;
  email?: string;
  authTime?: string | number;
  accountList?: UserAccount[];
}

/** What the operator tells the user above the account list. */
export interface InfoMessage {
  show?: boolean;
  value?: string;
  /** "externalLink" leaves the app. */
  action?: { show?: boolean; label?: string; url?: string; type?: string };
}

/** The tabs of an account and the widgets on each. */
export interface TabTemplate {
  data?: TemplateTab[];
}

export interface TemplateTab {
  /** The tab's route word. */
  pageType: string;
  title?: string;
  displayLabel?: string;
  class?: string;
  items?: TemplateItem[];
}

export interface TemplateItem {
  /** "NativeComponent" for the app's own widgets. */
  componentType?: string;
  data?: { component?: string; slug?: string; [field: string]: unknown };
  /** The versions of the app that show the item. */
  supportedVersions?: VersionRange;
  [field: string]: unknown;
}

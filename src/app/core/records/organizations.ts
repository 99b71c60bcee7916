import type { BackendAction, BackendValue, ListOf } from './backend';
import type { IdentificationDocument } from './identity';

/** What somebody may do in the accounts of another. */
export type OrganizationRole = 'admin' | 'miembro' | 'readonly';

export interface OrganizationUser {
  uuid?: string | null;
  givenName?: string | null;
  familyName?: string | null;
  email?: string | null;
  phone?: string | null;
  organizationUserType?: string | null;
  organizationUserRole?: string | null;
}

/** An account that its owner can share. */
export interface CustomerAccountOption {
  customerAccountId?: string | null;
  customerAccountIdAlias?: string | null;
  /** Exactly null while nobody was ever invited: then one is made first. */
  organization?: unknown;
  users?: ListOf<OrganizationUser>;
  partyOwner?: {
    partyType?: string | null;
    formattedName?: string | null;
    identificationPartyOwner?: IdentificationDocument | null;
  } | null;
}

/** How the page of an owner's accounts and their users looks, and who they are. */
export interface RolesTemplate {
  title?: BackendValue<string> | null;
  description?: BackendValue<string> | null;
  actions?: {
    accountList?: {
      show?: boolean | null;
      placeholder?: string | null;
      options?: ListOf<CustomerAccountOption>;
    } | null;
    addUser?: BackendAction | null;
  } | null;
}

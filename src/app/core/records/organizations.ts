import type { BackendAction, BackendValue, ListOf } from './backend';
import type { IdentificationDocument } from './identity';

/** Role of a user in the accounts of another customer. */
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

/** Account that its owner can share with other users. */
export interface CustomerAccountOption {
  customerAccountId?: string | null;
  customerAccountIdAlias?: string | null;
  /**
   * Organization of the users who share the account. If it is null (not undefined), the app creates one before it
   * invites the first user.
   */
  organization?: unknown;
  users?: ListOf<OrganizationUser>;
  partyOwner?: {
    partyType?: string | null;
    formattedName?: string | null;
    identificationPartyOwner?: IdentificationDocument | null;
  } | null;
}

/** Texts and data of the page on which an owner manages the users of their accounts. */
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

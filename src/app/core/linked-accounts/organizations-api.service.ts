/*
 * Sends the requests that manage who may see an owner's accounts. The roles are read from the
 * content server, while changes go to the identity server under one shared path. Adding a user,
 * changing a role and removing a user share a body with the app country, the owner's identity
 * document and a list of one user. The HTTP method and the fields of that user tell these requests
 * apart.
 */
import { Injectable, inject } from '@angular/core';
import type { BackendResponse } from '../records/backend';
import type { IdentityResponse } from '../records/identity';
import type {
  CustomerAccountOption,
  OrganizationRole,
  OrganizationUser,
  RolesTemplate,
} from '../records/organizations';
import { UserInfoService } from '../session/user-info.service';
import { SETTINGS } from '../settings';
import { userUUID } from '../storage/stored-keys';
import { address } from '../api/address';
import { KeldaApiService } from '../api/kelda-api.service';
import { originalRecord } from '../api/field-types';

export interface Invitation extends Record<'firstName' | 'lastName' | 'email' | 'phone', string> {
  role: OrganizationRole;
}

type Answer = Promise<IdentityResponse | undefined>;

/**
 * Loads, adds, changes and removes the people who may see the accounts of an owner. The HTTP interceptor adds the
 * required field `trace` to the requests.
 */
@Injectable({ providedIn: 'root' })
export class OrganizationsApiService {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly userInfo = inject(UserInfoService).userInfo;

  /**
   * Returns undefined if the API service gives no answer, which is different from an answer
   * without roles: that one throws.
   */
  async getRoles(): Promise<RolesTemplate | undefined> {
    const path = address`/api/organizations/uuid/${userUUID.get() ?? ''}/roles`;
    const answer = await this.api.getData<BackendResponse<unknown, RolesTemplate>>(this.api.contentServer + path, {
      errorEvent: 'get_roles',
      endpointLabel: '{hostName}/api/organizations/uuid/{uuid}/roles',
    });
    // Reject an answer without content, because it must not look like an empty list of accounts.
    if (answer && !answer.config) throw new Error('The answer has no roles');
    return answer?.config ?? undefined;
  }

  /**
   * Describes the organisation by its owner. An owner of the type "individual" becomes a
   * "household", and other types are sent unchanged. Errors are reported under the same event as
   * those of addUser().
   */
  createOrganization({ partyOwner }: CustomerAccountOption): Answer {
    const partyType = partyOwner?.partyType;
    const body = {
      organizationType: partyType === 'individual' ? 'household' : partyType,
      organizationName: partyOwner?.formattedName,
      organizationDocument: documentOf({ partyOwner }),
    };
    return this.api.postData(this.url(), body, this.options('add_user'));
  }

  /**
   * Describes the new user by name and contact data, because there is no uuid to send yet, unlike
   * in changeRole() and removeUser().
   */
  addUser(account: CustomerAccountOption, { firstName, lastName, email, phone, role }: Invitation): Answer {
    const user = { givenName: firstName, familyName: lastName, email, phone };
    const body = this.bodyOf(account, { ...user, organizationUserType: 'org-user', organizationUserRole: role });
    const issuingCountry = account.partyOwner?.identificationPartyOwner?.issuingCountry;
    // documentOf() returns three fields without the issuing country, so it is added here, for this
    // request alone. The new document must come after `...body` in the request, or the one without
    // the country would win.
    const organizationDocument = { ...body.organizationDocument, issuingCountry };
    return this.api.postData(this.url('/users'), { ...body, organizationDocument }, this.options('add_user', '/users'));
  }

  /**
   * Uses the same address and method as addUser(), but names an existing user by uuid and sends no
   * contact data.
   */
  changeRole(account: CustomerAccountOption, user: OrganizationUser, organizationUserRole: OrganizationRole): Answer {
    const { uuid, organizationUserType } = user;
    const body = this.bodyOf(account, { uuid, organizationUserType, organizationUserRole });
    return this.api.postData(this.url('/users'), body, this.options('edit_user', '/users'));
  }

  removeUser(account: CustomerAccountOption, { uuid, organizationUserType }: OrganizationUser): Answer {
    const body = this.bodyOf(account, { uuid, organizationUserType });
    // The body travels inside the options here, not as an argument of its own as with postData().
    return this.api.deleteData(this.url('/users'), { ...this.options('delete_user', '/users'), body });
  }

  private bodyOf(account: CustomerAccountOption, user: OrganizationUser) {
    // The user info is read at the time of the request, because it may arrive after this service
    // is created. Until then, or if its country is empty, the country of the settings is used.
    const appCountry = this.userInfo()?.digitalIdentity.appCountry || this.country;
    return { appCountry, organizationDocument: documentOf(account), users: [user] };
  }

  private url(path = ''): string {
    return `${this.api.identityServer}/users/me/organizations${path}`;
  }

  private options(errorEvent: string, path = '') {
    // The label names the endpoint with a placeholder for the host. Pass the same `path` here as
    // to url(), or the label will describe another endpoint.
    const endpointLabel = `{IDENTITY_SERVER_URL}/users/me/organizations${path}`;
    return { errorEvent, endpointLabel, mayBeEmpty: true };
  }
}

/** Returns the identity document by which the back end finds an organisation. */
function documentOf({ partyOwner }: Pick<CustomerAccountOption, 'partyOwner'>) {
  // Without an owner or a document, the empty object makes all three fields undefined instead of
  // letting the destructuring throw.
  const { documentType, documentNumber, documentAppCountry } =
    originalRecord(partyOwner?.identificationPartyOwner) ?? {};
  return { documentType, documentNumber, documentAppCountry };
}

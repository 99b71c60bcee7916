import { Injectable, inject } from '@angular/core';
import { type Invitation, OrganizationsApiService } from '@core/linked-accounts/organizations-api.service';
import { confirmChange } from '@core/api/verdict';
import { listOf } from '@core/format/values';
import type { CustomerAccountOption, OrganizationRole, OrganizationUser } from '@core/records/organizations';
import { accountsOf } from './organization-accounts';

/**
 * Outcome of changing who may see an account: true once the change is made, undefined if the session has ended in the
 * meantime. Rejects if the back end refused the change.
 */
type Done = Promise<true | undefined>;

/**
 * Changes who sees an account. If no answer arrives, the roles are loaded again to find out whether the change was
 * made.
 */
@Injectable({ providedIn: 'root' })
export class OrganizationChangesService {
  private readonly api = inject(OrganizationsApiService);

  createOrganization(account: CustomerAccountOption): Done {
    return confirmChange(
      this.api.createOrganization(account),
      this.shows(account, ({ organization }) => organization !== null),
    );
  }

  addUser(account: CustomerAccountOption, invitation: Invitation): Done {
    const isThere = ({ email }: OrganizationUser) => email === invitation.email;
    return confirmChange(
      this.api.addUser(account, invitation),
      this.shows(account, ({ users }) => listOf(users).some(isThere)),
    );
  }

  changeRole(account: CustomerAccountOption, user: OrganizationUser, role: OrganizationRole): Done {
    const hasIt = ({ uuid, organizationUserRole }: OrganizationUser) =>
      uuid === user.uuid && organizationUserRole === role;
    return confirmChange(
      this.api.changeRole(account, user, role),
      this.shows(account, ({ users }) => listOf(users).some(hasIt)),
    );
  }

  removeUser(account: CustomerAccountOption, user: OrganizationUser): Done {
    return confirmChange(
      this.api.removeUser(account, user),
      this.shows(account, ({ users }) => listOf(users).every(({ uuid }) => uuid !== user.uuid)),
    );
  }

  private shows(account: CustomerAccountOption, isMade: (now: CustomerAccountOption) => boolean) {
    return async (): Promise<boolean | undefined> => {
      const roles = await this.api.getRoles();
      const now = accountsOf(roles).find(({ customerAccountId }) => customerAccountId === account.customerAccountId);
      return roles && now !== undefined && isMade(now);
    };
  }
}

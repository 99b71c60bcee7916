import { listOf } from '@core/format/values';
import type { CustomerAccountOption, OrganizationRole, RolesTemplate } from '@core/records/organizations';

/** Roles that a user of a business account can have, in the order in which the app lists them. */
export const organizationRoles: readonly { id: OrganizationRole; label: string; detail: string }[] = [
  { id: 'admin', label: 'USERS.CHOOSE_ROLE_ONE', detail: 'USERS.CHOOSE_ROLE_DETAIL_ONE' },
  { id: 'miembro', label: 'USERS.CHOOSE_ROLE_TWO', detail: 'USERS.CHOOSE_ROLE_DETAIL_TWO' },
  { id: 'readonly', label: 'USERS.CHOOSE_ROLE_THREE', detail: 'USERS.CHOOSE_ROLE_DETAIL_THREE' },
];

export const accountName = ({ customerAccountIdAlias, customerAccountId }: CustomerAccountOption): string =>
  `${customerAccountIdAlias ?? ''} #${customerAccountId ?? ''}`;

/** Returns the accounts that can be shared, each with the text by which the search field finds it. */
export const accountsOf = (roles: RolesTemplate | undefined) =>
  listOf(roles?.actions?.accountList?.options).map((account) => ({ ...account, searchKey: accountName(account) }));

/** Masks the number of an identity document: only the last four characters of each word stay visible. */
export const maskedDocumentNumber = (number: string | null | undefined): string =>
  (number ?? '').replace(/[A-Za-z\d](?=[A-Za-z\d]{4})/g, '*');

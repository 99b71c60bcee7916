import { listOf } from '@core/format/values';
import type { CustomerAccountOption, OrganizationRole, RolesTemplate } from '@core/records/organizations';

/** In the order in which they are offered. */
export const organizationRoles: readonly { id: OrganizationRole; label: string; detail: string }[] = [
  { id: 'admin', label: 'USERS.CHOOSE_ROLE_ONE', detail: 'USERS.CHOOSE_ROLE_DETAIL_ONE' },
  { id: 'miembro', label: 'USERS.CHOOSE_ROLE_TWO', detail: 'USERS.CHOOSE_ROLE_DETAIL_TWO' },
  { id: 'readonly', label: 'USERS.CHOOSE_ROLE_THREE', detail: 'USERS.CHOOSE_ROLE_DETAIL_THREE' },
];

export const accountName = ({ customerAccountIdAlias, customerAccountId }: CustomerAccountOption): string =>
  `${customerAccountIdAlias ?? ''} #${customerAccountId ?? ''}`;

/** Each with the text by which it is found. */
export const accountsOf = (roles: RolesTemplate | undefined) =>
  listOf(roles?.actions?.accountList?.options).map((account) => ({ ...account, searchKey: accountName(account) }));

/** The last four characters of each word are told. */
export const maskedDocumentNumber = (number: string | null | undefined): string =>
  (number ?? '').replace(/[A-Za-z\d](?=[A-Za-z\d]{4})/g, '*');

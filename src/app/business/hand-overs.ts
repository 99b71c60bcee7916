import type { CustomerAccountOption, OrganizationUser } from '@core/records/organizations';
import { HandOver } from '@core/ui/navigator.service';

/** Whose role is looked at, and in which account. */
export const editRoleHandOver = new HandOver<{ userDetail: OrganizationUser; account: CustomerAccountOption }>();

/** Who was invited. */
export const confirmationHandOver = new HandOver<{ firstName: string }>();

import type { CustomerAccountOption, OrganizationUser } from '@core/records/organizations';
import { HandOver } from '@core/ui/navigator.service';

/** User whose role is shown, and the account in which they have it. */
export const editRoleHandOver = new HandOver<{ userDetail: OrganizationUser; account: CustomerAccountOption }>();

/** First name of the person who was invited. */
export const confirmationHandOver = new HandOver<{ firstName: string }>();

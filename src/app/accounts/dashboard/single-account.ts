import { isHomeAccountCheck, isMobileAccountCheck } from '@core/accounts/account-rules';
import type { UserAccount } from '@core/records/account';

/**
 * The account that opens by itself: the user's only one, unless they came for the list (`staysOnList`).
 * One under maintenance, or of a kind that has no pages, stays in the list.
 */
export function accountToOpen(accounts: readonly UserAccount[], staysOnList: boolean): UserAccount | undefined {
  if (staysOnList || accounts.length !== 1) return undefined;
  const [only] = accounts;
  const hasPages = isMobileAccountCheck(only) || isHomeAccountCheck(only);
  return hasPages && !only.maintenanceMode ? only : undefined;
}

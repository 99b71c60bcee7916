import { isHomeAccountCheck, isMobileAccountCheck } from '@core/accounts/account-rules';
import type { UserAccount } from '@core/records/account';

/**
 * Returns the account to open at once: the only one of the user, unless they want to see the list (`staysOnList`). An
 * account under maintenance, or of an unknown kind, stays in the list.
 */
export function accountToOpen(accounts: readonly UserAccount[], staysOnList: boolean): UserAccount | undefined {
  if (staysOnList || accounts.length !== 1) return undefined;
  const [only] = accounts;
  const hasPages = isMobileAccountCheck(only) || isHomeAccountCheck(only);
  return hasPages && !only.maintenanceMode ? only : undefined;
}

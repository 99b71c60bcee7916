/*
 * Picks an account's icon file: `phone.svg` for a mobile account, `home.svg` for any other.
 */
import { isMobileAccountCheck } from '@core/accounts/account-rules';
import type { UserAccount } from '@core/records/account';

export function accountImage(account: UserAccount): string {
  return `assets/imgs/${isMobileAccountCheck(account) ? 'phone' : 'home'}.svg`;
}

import { planKindOf } from '@core/accounts/account-rules';
import type { UserAccount } from '@core/records/account';
import type { KnownTab } from '@core/storage/stored-keys';
import { knownTabsOf } from '@core/tabs/known-tabs';
import { accountToOpen } from './single-account';

interface Placeholders {
  /** Accounts that the list of accounts will probably show. */
  rows?: readonly UserAccount[];
  /** Account that will probably open at once, instead of the list of accounts. */
  single?: UserAccount;
  /** Tabs of the account that will probably open, if they are known from an earlier visit. */
  tabs?: readonly KnownTab[];
}

/** Returns what the page will probably show once it has loaded, judged by the accounts of the last visit. */
export function placeholdersFor(accounts: readonly UserAccount[] = [], staysOnList: boolean): Placeholders {
  const single = accountToOpen(accounts, staysOnList);
  if (!single) return accounts.length ? { rows: accounts } : {};
  const tabs = knownTabsOf(planKindOf(single));
  return { single, tabs: tabs.length ? tabs : undefined };
}

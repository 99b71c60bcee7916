import { Injectable, inject } from '@angular/core';
import type { UserAccount, UserDetails } from '../records/account';
import { SessionState } from './session-state';

/**
 * Signed-in user, their accounts and the selected account, in memory. `AccountSwitchService` and
 * `LinkedAccountsService` change these values, and `AccountsService` derives others from the selected account. This
 * service stores nothing: code that sets a value which must survive a restart also stores it.
 */
@Injectable({ providedIn: 'root' })
export class DataService {
  private readonly session = inject(SessionState);

  // Accounts
  readonly selectedAccount = this.session.value<UserAccount>();
  readonly accountList = this.session.value<UserAccount[]>();

  // User
  readonly userDetails = this.session.value<UserDetails>();
}

import { Injectable, inject } from '@angular/core';
import type { UserAccount, UserDetails } from '../records/account';
import { SessionState } from './session-state';

/**
 * The running session in memory: who is signed in, and which account is open. `AccountSwitchService` and
 * `LinkedAccountsService` change it.
 * What follows from the selected account is derived in AccountsService.
 * It does no I/O: who sets a value that must survive a restart stores it, too.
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

import { Injectable, inject, signal } from '@angular/core';
import type { UserAccount, UserDetails } from '../records/account';
import { SessionState } from './session-state';

/** Where a verification started by a remote web component returns to. */
export interface VerifyDocumentParams {
  successHtmlTag?: string;
  failHtmlTag?: string;
  script?: string;
  slug?: string;
  redirectBack?: boolean;
  journey?: string;
}

/**
 * The running session in memory: who is signed in, how, and which account is open.
 * What follows from the selected account is derived in AccountsService.
 * It does no I/O: who sets a value that must survive a restart stores it, too.
 */
@Injectable({ providedIn: 'root' })
export class DataService {
  private readonly session = inject(SessionState);

  // Accounts
  readonly selectedAccount = this.session.value<UserAccount>();
  readonly accountList = this.session.value<UserAccount[]>();
  /** The account that is being removed; analytics of the removal describe it. */
  readonly selectedAccountToBeDeleted = this.session.value<UserAccount>();

  // User
  readonly userDetails = this.session.value<UserDetails>();
  readonly userDetailAPICalledFromDashboard = this.session.value(false);
  readonly identificationData = this.session.value<{
    totalAccountDocumentAssociated: number | null;
    hasVerifiedDocument: boolean | null;
  }>();
  readonly verifyDocumentParams = this.session.value<VerifyDocumentParams>();
  /** The script of the remote component that the detail page is to show; it never stands in an address. */
  readonly scriptUrl = this.session.value<string>();

  // Frame of the screen
  readonly pulledToRefresh = signal(false);
}

import { Injectable, computed, inject, signal } from '@angular/core';
import type { UserAccount, UserDetails } from '../records/account';
import { currentUser } from '../storage/stored-keys';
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
  readonly loggedinMethod = this.session.value<string>();
  readonly authenticationProvider = this.session.value<string>();
  private readonly isResumed = this.session.value(false);
  /** For analytics: whether the session began with a sign-in of this visit, or goes on from before. */
  readonly authenticationType = computed(() => (this.isResumed() ? 'activeSession' : 'newSession'));
  readonly userDetailAPICalledFromDashboard = this.session.value(false);
  readonly identificationData = this.session.value<{
    totalAccountDocumentAssociated: number | null;
    hasVerifiedDocument: boolean | null;
  }>();
  readonly verifyDocumentParams = this.session.value<VerifyDocumentParams>();
  /** The script of the remote component that the detail page is to show; it never stands in an address. */
  readonly scriptUrl = this.session.value<string>();

  // Signing in and out
  /** Who is signing in, until the session knows its user. */
  readonly typedUserName = this.session.value<string>();
  /** The user name that the sign-up, verification and password pages pass on. */
  readonly resetPasswordEmail = this.session.value<string>();
  /** Opens the document-association page, which has no other way in. */
  readonly isRedirectFromSignUP = this.session.value(false);
  /** The notice of an expired session is up. */
  readonly clearSessionAlert = this.session.value(false);

  // Frame of the screen
  readonly pulledToRefresh = signal(false);

  /** The user signs in, or is about to. */
  beginSession(): void {
    this.isResumed.set(false);
  }

  /** A session was found at the start, or renewed. */
  resumeSession(): void {
    this.isResumed.set(true);
  }

  /** Whether the user is known by e-mail or by phone. */
  getUserType(userName = currentUser.get() ?? this.typedUserName()): 'email' | 'phone' {
    return userName?.includes('@') ? 'email' : 'phone';
  }
}

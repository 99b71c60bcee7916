import type { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { TrackingService } from '../analytics/tracking.service';
import { EventsService } from '../events/events.service';
import { statusOf } from '../format/values';
import { RouteNames } from '../names/routes';
import type { IdentityResponse, SessionTokens } from '../records/identity';
import { dashboardHandOver } from '../ui/hand-overs';
import { NavigatorService } from '../ui/navigator.service';
import { RefreshTokenHandlerService } from './refresh-token-handler.service';
import { SessionWriter } from './session-writer.service';
import { TokensService } from './tokens.service';

const SYNC_JOURNEY = { journey: 'Account Sync' };

/**
 * Updates the session's tokens after accounts were linked or synchronised, because the tokens list the user's accounts.
 */
@Injectable({ providedIn: 'root' })
export class AccountLinkingService {
  private readonly events = inject(EventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly renewal = inject(RefreshTokenHandlerService);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);
  private readonly writer = inject(SessionWriter);

  async handleSyncAPISuccess({ body }: IdentityResponse<SessionTokens>): Promise<void> {
    this.tracking.segmentTrackWithAccountDetails('Account Sync Succeeded', SYNC_JOURNEY);
    await this.storeLinkedTokens(body);
  }

  handleSyncAPIFailure(failure: HttpErrorResponse): void {
    const status = statusOf(failure.error);
    this.tracking.segmentTrackWithAccountDetails('Account Sync Failed', {
      ...SYNC_JOURNEY,
      error_type: failure.statusText,
      error_id: status?.code,
      error_message: status?.errorDetails,
    });
  }

  /**
   * Stores the tokens that the back end sends after accounts were linked or synchronised. An answer without an id token
   * changes nothing.
   */
  async storeLinkedTokens(answer: SessionTokens | null | undefined): Promise<void> {
    if (!answer?.IdToken) return;
    const { IdToken, AccessToken, RefreshToken } = answer;
    // Store the new refresh token only in sessions that a sign-in link has opened. Other sessions keep their refresh
    // token.
    const renewal = this.tokens.isMagicLinkSession() ? { RefreshToken } : {};
    await this.writer.store({ IdToken, AccessToken, ...renewal });
  }

  /**
   * Updates the session's tokens after accounts were linked or removed, so that the tokens list the current accounts.
   * Never rejects and never ends the session, because the accounts have already been changed and the current tokens are
   * still valid.
   */
  async updateTokens(answer: SessionTokens | null | undefined): Promise<void> {
    if (answer?.IdToken) await this.storeLinkedTokens(answer).catch(console.error);
    else if (this.tokens.isAuth0Session()) await this.renewal.callRefreshToken({ skipChecks: true, quiet: true });
  }

  /**
   * Completes the linking of an account: updates the tokens, and opens the list of accounts, which loads again. The
   * user can't go back to the form for the account or to the page for the one-time code.
   */
  async finishLinking(answer: SessionTokens | null | undefined): Promise<void> {
    await this.updateTokens(answer);
    const outcome = dashboardHandOver.of({ addServiceSuccess: true });
    await this.navigator.root(`/${RouteNames.dashboard}`, outcome, { replaceUrl: true });
  }

  /**
   * Renews the session's tokens after the user has associated an identity document, which also links the accounts under
   * that document. The answer to the association contains no tokens. A failed renewal doesn't end the session.
   */
  async updateTokensAfterAssociation(): Promise<void> {
    await this.renewal.callRefreshToken({ skipChecks: true, quiet: true });
    this.events.publish('user_accounts_refresh');
  }
}

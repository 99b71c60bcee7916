import { Injectable, inject } from '@angular/core';
import { KeldaApiService } from '../api/kelda-api.service';
import { requireNotRefused } from '../api/verdict';
import { EventsService } from '../events/events.service';
import { LoadingService } from '../ui/loading.service';
import { SessionEndService } from './session-end.service';
import { TokensService } from './tokens.service';

/**
 * Signs the user out at their request: from the menu, from the summary of a payment, or when they try again after a
 * failed sign-out.
 */
@Injectable({ providedIn: 'root' })
export class MenuService {
  private readonly api = inject(KeldaApiService);
  private readonly events = inject(EventsService);
  private readonly loading = inject(LoadingService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly tokens = inject(TokensService);

  /**
   * Signs the user out. If a sign-in link opened the session, the identity back end has to end it first. If that fails,
   * the user stays signed in.
   */
  async doAuth0Logout(): Promise<void> {
    const token = this.tokens.isMagicLinkSession() && (await this.tokens.getRefreshToken());
    if (token) {
      try {
        await this.loading.during('menu-1', () => this.endOnBackEnd(token));
      } catch {
        const notice = { name: 'signOutFailed', isShowRetryButton: true } as const;
        return this.events.publish('session_clear_on_token_expired', notice);
      }
    }
    await this.sessionEnd.logout();
  }

  private async endOnBackEnd(auth0RefreshToken: string): Promise<void> {
    const answer = await this.api.deleteData<object>(`${this.api.identityServer}/users/me/auth/logout`, {
      body: { globalLogout: false, auth0RefreshToken },
      errorEvent: 'magic-link-logout',
      endpointLabel: '{IDENTITY_SERVER_URL}/users/me/auth/logout',
      mayBeEmpty: true,
    });
    requireNotRefused(answer);
  }
}

import { Injectable, inject } from '@angular/core';
import { fromEvent } from 'rxjs';
import { EventsService } from '@core/events/events.service';
import { injectLater } from '@core/inject-later';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { SessionState } from '@core/state/session-state';
import { SETTINGS } from '@core/settings';
import { socialProvider, userType, userUUID } from '@core/storage/stored-keys';
import { injectWithConnection } from '@core/ui/lazy-code';
import { hidePage } from '@core/ui/hide-page';
import { SocialAccounts } from '@platform/social-accounts';
import { RELOAD_PAGE } from '../start/chunk-load-error-handler';

/**
 * Detects that the session has ended, for example in another browser tab. The code that ends a session is loaded only
 * when it is needed.
 */
@Injectable({ providedIn: 'root' })
export class SessionWatch {
  private readonly liveTokens = inject(LiveTokensService);
  private readonly events = inject(EventsService);
  private readonly onWeb = inject(SETTINGS).isBrowserBuild === 'true';
  private readonly reloadPage = inject(RELOAD_PAGE);
  private readonly session = inject(SessionState);
  private readonly socialAccounts = inject(SocialAccounts);
  private readonly expiry = injectWithConnection(async () => (await import('./session-expiry.service')).SessionExpiry);
  readonly lock = injectLater(async () => (await import('@core/session/device-lock.service')).DeviceLock);

  begin(): void {
    this.events.subscribe('session_clear_on_token_expired', async (notice) => (await this.expiry()).handle(notice));
    this.events.subscribe('social_logout', () => this.endSocialSession());
    // End the session if another browser tab has signed out, which clears the storage, or has signed in another user.
    // This tab must not keep the previous user's data.
    fromEvent<StorageEvent>(window, 'storage').subscribe(({ key, oldValue }) => {
      const isOver = key === null || (key === userUUID.key && oldValue !== null);
      if (!isOver || !this.liveTokens.idToken()) return;
      this.startAnew();
    });
    if (this.onWeb) this.watchWayBack();
    else void this.lock().then((lock) => lock.begin());
  }

  /**
   * When the user comes back to the app with the browser's back button, the browser may show the page as it was when
   * they left. Reload it if the session has ended or another user has signed in meanwhile.
   */
  private watchWayBack(): void {
    let user: string | undefined;
    let isOver = false;
    this.session.onEnd(() => (isOver = true));
    fromEvent(window, 'pagehide').subscribe(() => {
      user = userUUID.get();
      // If a user is signed in again, ignore that an earlier session has ended.
      if (this.liveTokens.idToken()) isOver = false;
      hidePage(true);
    });
    fromEvent<PageTransitionEvent>(window, 'pageshow').subscribe(({ persisted }) => {
      if (!persisted) return;
      if (isOver || user !== userUUID.get()) this.startAnew();
      else hidePage(false);
    });
  }

  private startAnew(): void {
    // End the session before the reload, because answers to the old session's requests may arrive until the page has
    // reloaded.
    this.session.end();
    this.reloadPage();
  }

  /** Signs out of Google or Facebook, so that the next user doesn't find this user's account there. */
  private endSocialSession(): void {
    const provider = socialProvider.get();
    if (userType.get() !== 'SL' || !provider) return;
    // Delete the stored provider before the sign-out at Google or Facebook, because another user may have signed in by
    // the time it ends.
    userType.remove();
    socialProvider.remove();
    this.socialAccounts.signOut(provider).catch(() => undefined);
  }
}

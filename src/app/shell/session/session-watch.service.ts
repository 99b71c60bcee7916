import { Injectable, inject } from '@angular/core';
import { fromEvent } from 'rxjs';
import { EventsService } from '@core/events/events.service';
import { injectLater } from '@core/inject-later';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { SessionState } from '@core/state/session-state';
import { SETTINGS } from '@core/settings';
import { socialProvider, userType, userUUID } from '@core/storage/stored-keys';
import { injectWithConnection } from '@core/ui/app-code';
import { hidePage } from '@core/ui/hide-page';
import { SocialAccounts } from '@platform/social-accounts';
import { RELOAD_PAGE } from '../start/chunk-load-error-handler';

/** Begins with the root component. What it does is fetched when it is needed. */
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
    // Another tab has signed out, which clears the storage, or somebody else in: nothing of the user stays in this one.
    fromEvent<StorageEvent>(window, 'storage').subscribe(({ key, oldValue }) => {
      const isOver = key === null || (key === userUUID.key && oldValue !== null);
      if (!isOver || !this.liveTokens.idToken()) return;
      this.startAnew();
    });
    if (this.onWeb) this.watchWayBack();
    else void this.lock().then((lock) => lock.begin());
  }

  /** Browsers keep the pages that were left, and show them as they were: to whoever presses the back button. */
  private watchWayBack(): void {
    let user: string | undefined;
    let isOver = false;
    this.session.onEnd(() => (isOver = true));
    fromEvent(window, 'pagehide').subscribe(() => {
      user = userUUID.get();
      // Somebody has signed in here since.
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
    // Before the page is gone, answers may still come.
    this.session.end();
    this.reloadPage();
  }

  /** The next user must not find the Google or Facebook account of this one. */
  private endSocialSession(): void {
    const provider = socialProvider.get();
    if (userType.get() !== 'SL' || !provider) return;
    // Forgotten at once: the provider may answer when somebody else has signed in.
    userType.remove();
    socialProvider.remove();
    this.socialAccounts.signOut(provider).catch(() => undefined);
  }
}

import { Injectable, inject } from '@angular/core';
import { EventsService } from '@core/events/events.service';
import { injectLater } from '@core/inject-later';
import { SETTINGS } from '@core/settings';

/** Begins with the root component. What it does is fetched when it is needed. */
@Injectable({ providedIn: 'root' })
export class SessionWatch {
  private readonly events = inject(EventsService);
  private readonly onWeb = inject(SETTINGS).isBrowserBuild === 'true';
  private readonly expiry = injectLater(async () => (await import('./session-expiry.service')).SessionExpiry);
  private readonly resumeLock = injectLater(async () => (await import('./resume-lock.service')).ResumeLock);

  begin(): void {
    this.events.subscribe('session_clear_on_token_expired', async (notice) => (await this.expiry()).handle(notice));
    if (!this.onWeb) void this.resumeLock().then((lock) => lock.begin());
  }
}

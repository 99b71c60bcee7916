import { ErrorHandler, Injectable, InjectionToken, Injector, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AlertsService } from '@core/ui/alerts.service';
import { canReachHost, connectionFailure } from '@core/ui/lazy-code';
import { NetworkInfo } from '@platform/device-info';

/**
 * Messages with which Chromium, Firefox and Safari report a script that can't be loaded. The first two also contain the
 * script's address.
 */
const missingPart =
  /^(?:Failed to fetch dynamically imported module|error loading dynamically imported module|Importing a module script failed)/i;

declare global {
  interface Window {
    /** Monitoring service, to which errors are reported. Undefined if its code isn't loaded. */
    newrelic?: { noticeError(error: Error): void };
  }
}

/** Milliseconds for which a message about a missing connection or script is shown, long enough to read a sentence. */
const READING_TIME = 4000;

const triedKey = 'reloadedForParts';

export const RELOAD_PAGE = new InjectionToken<() => void>('reload', {
  factory: () => () => location.reload(),
});

/**
 * Handles all uncaught errors. If a script of the app can't be loaded, a new version has most likely replaced it, so
 * the page is reloaded to start that version. This happens only once for each script, because the page could otherwise
 * reload forever. If it doesn't help, a message tells the user.
 */
@Injectable()
export class ChunkLoadErrorHandler implements ErrorHandler {
  private readonly injector = inject(Injector);
  private readonly network = inject(NetworkInfo);
  private readonly reload = inject(RELOAD_PAGE);

  handleError(error: unknown): void {
    if (error === connectionFailure) return void this.showToast('OFFLINE_SCREEN.TITLE');
    console.error(error);
    if (error instanceof Error) window.newrelic?.noticeError(error);
    const part = error instanceof Error && missingPart.test(error.message) ? error.message : undefined;
    if (part) void this.reloadFor(part);
  }

  private async reloadFor(part: string): Promise<void> {
    // Don't reload the page while the device is offline, because the page that is open would be lost, too.
    if (!(await canReachHost(this.network))) await this.showToast('OFFLINE_SCREEN.TITLE');
    else if (isFirstReloadFor(part)) this.reload();
    else await this.showToast('ERROR_MESSAGES.DEFAULT_ERROR_MSG');
  }

  private async showToast(key: string): Promise<void> {
    // The services for texts and alerts depend on this error handler, so they can't be injected when it is created.
    const text: string = this.injector.get(TranslateService).instant(key);
    try {
      await this.injector.get(AlertsService).showToast(text, READING_TIME);
    } catch (failure) {
      // The code that shows the message may be missing, too. Catch this failure, because it would otherwise reach this
      // handler again and again.
      console.warn(failure);
    }
  }
}

/**
 * Records in this browser tab that the page is reloaded because of a missing script. Returns false if that has happened
 * before. Also returns false if the browser stores nothing, because the page could then reload forever.
 */
function isFirstReloadFor(part: string): boolean {
  try {
    const tried: string[] = JSON.parse(sessionStorage.getItem(triedKey) ?? '[]');
    sessionStorage.setItem(triedKey, JSON.stringify([...tried, part]));
    return !tried.includes(part);
  } catch {
    return false;
  }
}

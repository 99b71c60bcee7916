import { ErrorHandler, Injectable, InjectionToken, Injector, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AlertsService } from '@core/ui/alerts.service';
import { canReachHost, connectionFailure } from '@core/ui/lazy-code';
import { NetworkInfo } from '@platform/device-info';

/** Error messages of Chromium, Firefox and Safari for a script that can't be loaded. The first two name the script. */
const missingPart =
  /^(?:Failed to fetch dynamically imported module|error loading dynamically imported module|Importing a module script failed)/i;

declare global {
  interface Window {
    /** Agent of the monitoring service. Undefined if it isn't loaded. */
    newrelic?: { noticeError(error: Error): void };
  }
}

/** Milliseconds for which a toast is shown, long enough to read a sentence. */
const READING_TIME = 4000;

const triedKey = 'reloadedForParts';

export const RELOAD_PAGE = new InjectionToken<() => void>('reload', {
  factory: () => () => location.reload(),
});

/**
 * Handles all uncaught errors. If a script of the app can't be loaded, a new version has most likely replaced it, and a
 * reload loads that version. Each missing script reloads the page only once, so that it can't reload forever. If a
 * reload doesn't help, a toast explains why nothing opened.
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
    // A reload while offline would lose the open page, too.
    if (!(await canReachHost(this.network))) await this.showToast('OFFLINE_SCREEN.TITLE');
    else if (isFirstReloadFor(part)) this.reload();
    else await this.showToast('ERROR_MESSAGES.DEFAULT_ERROR_MSG');
  }

  private async showToast(key: string): Promise<void> {
    // Inject these services only now, because they depend on this handler themselves.
    const text: string = this.injector.get(TranslateService).instant(key);
    try {
      await this.injector.get(AlertsService).showToast(text, READING_TIME);
    } catch (failure) {
      // The code of toasts can't be loaded either. Catch this failure, because it would otherwise reach this handler
      // again and again.
      console.warn(failure);
    }
  }
}

/**
 * Records in this browser tab that the page was reloaded for a missing script. Returns false if it was reloaded before,
 * or if the browser stores nothing, because the page would reload forever.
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

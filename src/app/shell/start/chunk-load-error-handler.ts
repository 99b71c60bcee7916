import { ErrorHandler, Injectable, InjectionToken, Injector, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AlertsService } from '@core/ui/alerts.service';
import { connectionFailure } from '@core/ui/lazy-code';

/**
 * Error with which `keldaImport` in start-page.js reports a script that can't be loaded. Its message contains the
 * script's address. The status is 0 if the connection was lost.
 */
interface MissingScript extends Error {
  status: number;
}

const isMissingScript = (error: unknown): error is MissingScript =>
  error instanceof Error &&
  error.message.startsWith('Failed to fetch dynamically imported module') &&
  'status' in error;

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
 * Handles all uncaught errors. If the host no longer has a script of the app, a new version has replaced it, so
 * the page is reloaded to start that version. This happens only once for each script, because the page could otherwise
 * reload forever. If it doesn't help, a message tells the user.
 */
@Injectable()
export class ChunkLoadErrorHandler implements ErrorHandler {
  private readonly injector = inject(Injector);
  private readonly reload = inject(RELOAD_PAGE);

  handleError(error: unknown): void {
    if (error === connectionFailure) return void this.showToast('OFFLINE_SCREEN.TITLE');
    console.error(error);
    if (error instanceof Error) window.newrelic?.noticeError(error);
    if (isMissingScript(error)) this.handleMissingScript(error);
  }

  private handleMissingScript({ message, status }: MissingScript): void {
    // Don't reload the page after a lost connection, because the page that is open would be lost, too.
    if (status === 0) void this.showToast('OFFLINE_SCREEN.TITLE');
    else if (isFirstReloadFor(message)) this.reload();
    else void this.showToast('ERROR_MESSAGES.DEFAULT_ERROR_MSG');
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

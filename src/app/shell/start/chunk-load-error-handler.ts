import { ErrorHandler, Injectable, InjectionToken, Injector, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AlertsService } from '@core/ui/alerts.service';
import { reachesHost, unconnected } from '@core/ui/app-code';
import { NetworkInfo } from '@platform/device-info';

/** As Chromium, Firefox and Safari word it; the first two name the missing part. */
const missingPart =
  /^(?:Failed to fetch dynamically imported module|error loading dynamically imported module|Importing a module script failed)/i;

declare global {
  interface Window {
    /** The agent of the monitoring service, where there is one. */
    newrelic?: { noticeError(error: Error): void };
  }
}

/** Milliseconds in which a sentence can be read. */
const READING_TIME = 4000;

const triedKey = 'reloadedForParts';

export const RELOAD_PAGE = new InjectionToken<() => void>('reload', {
  factory: () => () => location.reload(),
});

/**
 * A part of the app that can't be fetched was most likely replaced by a new version: a reload brings that
 * version. Once for each part, so that a part which stays missing doesn't reload the page for ever. Where no reload
 * helps, the customer reads why what they pressed opens nothing.
 */
@Injectable()
export class ChunkLoadErrorHandler implements ErrorHandler {
  private readonly injector = inject(Injector);
  private readonly network = inject(NetworkInfo);
  private readonly reload = inject(RELOAD_PAGE);

  handleError(error: unknown): void {
    if (error === unconnected) return void this.tell('OFFLINE_SCREEN.TITLE');
    console.error(error);
    if (error instanceof Error) window.newrelic?.noticeError(error);
    const part = error instanceof Error && missingPart.test(error.message) ? error.message : undefined;
    if (part) void this.reloadFor(part);
  }

  private async reloadFor(part: string): Promise<void> {
    // Without a connection a reload would take away this page, too.
    if (!(await reachesHost(this.network))) await this.tell('OFFLINE_SCREEN.TITLE');
    else if (isFirstReloadFor(part)) this.reload();
    else await this.tell('ERROR_MESSAGES.DEFAULT_ERROR_MSG');
  }

  private async tell(key: string): Promise<void> {
    // Only now: what tells it needs this handler itself.
    const text: string = this.injector.get(TranslateService).instant(key);
    try {
      await this.injector.get(AlertsService).showToast(text, READING_TIME);
    } catch (failure) {
      // The code of toasts is missing, too. Unhandled, its failure would come back here, again and again.
      console.warn(failure);
    }
  }
}

/** Kept for the tab alone: a later visit may need its reload again. A browser that keeps nothing would reload for ever. */
function isFirstReloadFor(part: string): boolean {
  try {
    const tried: string[] = JSON.parse(sessionStorage.getItem(triedKey) ?? '[]');
    sessionStorage.setItem(triedKey, JSON.stringify([...tried, part]));
    return !tried.includes(part);
  } catch {
    return false;
  }
}

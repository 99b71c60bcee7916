import { ErrorHandler, Injectable, InjectionToken, inject } from '@angular/core';
import { NetworkInfo } from '@platform/device-info';

/** As Chromium, Firefox and Safari word it; the first two name the missing part. */
const missingPart =
  /^(?:Failed to fetch dynamically imported module|error loading dynamically imported module|Importing a module script failed)/i;

const triedKey = 'reloadedForParts';

export const RELOAD_PAGE = new InjectionToken<() => void>('reload', {
  factory: () => () => location.reload(),
});

/**
 * A part of the app that can't be fetched was most likely replaced by a new version: a reload brings that
 * version. Once for each part, so that a part which stays missing doesn't reload the page for ever.
 */
@Injectable()
export class ChunkLoadErrorHandler implements ErrorHandler {
  private readonly network = inject(NetworkInfo);
  private readonly reload = inject(RELOAD_PAGE);

  handleError(error: unknown): void {
    console.error(error);
    const part = error instanceof Error && missingPart.test(error.message) ? error.message : undefined;
    if (!part || !this.network.isOnline()) return;
    // Kept for the tab alone: a later visit may need its reload again.
    const tried: string[] = JSON.parse(sessionStorage.getItem(triedKey) ?? '[]');
    if (tried.includes(part)) return;
    sessionStorage.setItem(triedKey, JSON.stringify([...tried, part]));
    this.reload();
  }
}

import { DestroyRef, type Signal, type WritableSignal, computed, inject, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { failureText } from '@core/api/failure-text';
import type { PageAlert } from '@core/ui/alerts.service';
import { trackInView } from '@core/ui/page-entry';
import { pagePart } from '@core/ui/page-parts';
import { ReadingService } from '@core/ui/reading.service';

interface PageContent<T> {
  /**
   * Content of the page. Undefined before the back end's first answer and after a failure. The page then shows loading
   * placeholders, unless `hasFailed` is true.
   */
  readonly content: WritableSignal<T | undefined>;
  /** True if the last load failed, and only the customer can start another one. */
  readonly hasFailed: Signal<boolean>;
  load(): Promise<void>;
}

/**
 * Loads the content of a page. The page's banner shows why a load failed. After a lost connection, the content loads
 * when the connection is back; until then, `connectionNotice` or `pageAlerts` shows that the connection is missing. If
 * loads overlap, the latest one counts. `onAnswer` throws if the page can't show the answer.
 */
export function pageContent<T>(
  banner: Signal<PageAlert>,
  read: () => Promise<T | undefined>,
  onAnswer?: (answer: T) => void,
): PageContent<T> {
  const reading = inject(ReadingService);
  const translate = inject(TranslateService);
  const content = signal<T | undefined>(undefined);
  let latest = 0;
  const isInView = trackInView();
  inject(DestroyRef).onDestroy(() => latest++);

  const attempt = async () => {
    const turn = ++latest;
    if (hasFailed()) banner().hideAlert();
    try {
      const answer = await read();
      if (turn !== latest) return;
      content.set(answer);
      if (answer) onAnswer?.(answer);
      part.loaded();
    } catch (failure) {
      if (turn !== latest) return;
      // Remove the content of an earlier load, because it may be outdated.
      content.set(undefined);
      if (part.failed(failure) === 'connection' || !isInView()) return;
      banner().show('error', translate.instant(failureText(failure)));
    }
  };
  const load = () => reading.during(attempt, { hasOutlines: !content() && !hasFailed() });
  // When the app loads the content by itself, don't use `reading`, because it would block the customer's taps.
  const part = pagePart((isAsked) => (isAsked ? load() : attempt()));
  const hasFailed = computed(() => part.missingReason() === 'answer');
  return { content, hasFailed, load };
}

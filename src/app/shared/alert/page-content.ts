import { DestroyRef, type Signal, type WritableSignal, computed, inject, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { failureText } from '@core/api/failure-text';
import type { PageAlert } from '@core/ui/alerts.service';
import { inView } from '@core/ui/page-entry';
import { pagePart } from '@core/ui/page-parts';
import { ReadingService } from '@core/ui/reading.service';

interface PageContent<T> {
  /** Nothing until there is an answer, and after a failure: until then the page shows outlines, unless it `hasFailed`. */
  readonly content: WritableSignal<T | undefined>;
  /** Asking again is up to the customer. */
  readonly hasFailed: Signal<boolean>;
  load(): Promise<void>;
}

/**
 * For a page that shows what it reads: its banner says why that failed, and what a lost connection kept away comes with
 * its return. That it is lost is said by `connectionNotice`, or by `pageAlerts`. The latest load wins.
 * `onAnswer` throws when the page can't show the answer.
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
  const isInView = inView();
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
      // What was shown before may have changed since.
      content.set(undefined);
      if (part.failed(failure) === 'connection' || !isInView()) return;
      banner().show('error', translate.instant(failureText(failure)));
    }
  };
  const load = () => reading.during(attempt, { hasOutlines: !content() && !hasFailed() });
  // What comes by itself keeps nobody from pressing something else.
  const part = pagePart((isAsked) => (isAsked ? load() : attempt()));
  const hasFailed = computed(() => part.lacks() === 'answer');
  return { content, hasFailed, load };
}

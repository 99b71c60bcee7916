import { DestroyRef, type Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { type ObservableInput, from, lastValueFrom } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { EventEmitService } from '@core/events/event-emit.service';
import { ownPageName } from '@core/ui/own-page';
import { pagePart } from '@core/ui/page-parts';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';

/** Default message for a failure. "Esta información" refers to the title of the card, above the message. */
const FAILED = 'En este momento no podemos obtener esta información, intente de nuevo más tarde.';

export interface WidgetLoaderOptions<Answer> {
  request: () => ObservableInput<Answer | undefined>;
  /** Returns the message that the card shows for an answer without content, or "hide" to remove the card. */
  noData?: (answer: Answer) => ApiErrorCardData | 'hide' | undefined;
  /** Returns the message, or its translation key, for a failure to which the back end has added no text. */
  failureText?: (failure: unknown) => string;
  /** Removes the card after a failure. The page's banner then tells the reason. */
  hidesOnFailure?: true;
  onAnswer?: (answer: Answer) => void;
  onFailure?: (failure: unknown) => void;
}

/**
 * Throws if an answer has no data. Widgets that can't show such an answer use this, so that the load counts as failed
 * and can be repeated.
 */
export function withData<Answer extends { data?: unknown }>(answer: Answer | undefined): Answer | undefined {
  if (answer && !answer.data) throw new Error('The answer holds no data');
  return answer;
}

export interface WidgetLoader<Answer = unknown> {
  /** Whether the widget is loading, or waits for a connection. */
  readonly isLoading: Signal<boolean>;
  /** Whether the last load failed. `answer` may still hold the result of an earlier load. */
  readonly hasFailed: Signal<boolean>;
  /** Message that the widget shows after a failure. */
  readonly problem: Signal<string>;
  readonly answer: Signal<Answer | undefined>;
  readonly noData: Signal<ApiErrorCardData | 'hide' | undefined>;
  /**
   * Loads the content and resolves with the answer. Resolves with `undefined` if no answer arrived, or if a later load
   * replaced this one.
   */
  load(): Promise<Answer | undefined>;
  /** Loads all missing content of the page. The retry button of a failed widget calls it. */
  loadMissing(): void;
}

/**
 * Loads the content of a widget when it is created, and at each call of `load`. If loads overlap, the latest one
 * counts. A widget belongs to the line for which it was created: after a switch to another line it accepts no answer.
 */
export function widgetLoader<Answer>(widget: WidgetLoaderOptions<Answer>): WidgetLoader<Answer> {
  const accounts = inject(AccountsService);
  const tracking = inject(TrackingService);
  const translate = inject(TranslateService);
  const eventEmit = inject(EventEmitService);
  const pageName = ownPageName();
  const line = accounts.selectedAccountNumber();

  const part = pagePart(() => load());
  const isAsking = signal(true);
  const problem = signal('');
  const answer = signal<Answer | undefined>(undefined);
  let latest = 0;

  const tell = (failure: unknown) => {
    const message: string = translate.instant(failureText(failure, widget.failureText?.(failure) ?? FAILED));
    problem.set(message);
    // Show the message in the banner, which also sends the analytics event for it.
    if (widget.hidesOnFailure) return eventEmit.showAlert(message, 'error', pageName);
    tracking.segmentTrack('Message Displayed', { message, message_type: 'error' });
  };

  const load = async (): Promise<Answer | undefined> => {
    const turn = ++latest;
    const isOvertaken = () => turn !== latest || accounts.selectedAccountNumber() !== line;
    if (isOvertaken()) {
      part.loaded();
      return undefined;
    }
    isAsking.set(true);
    try {
      const received = await lastValueFrom(from(widget.request()), { defaultValue: undefined });
      if (isOvertaken()) return undefined;
      // Treat an answer in which every value is empty like an empty body.
      if (received && !Object.values(received).some(Boolean)) throw new Error('The answer holds nothing to show');
      answer.set(received);
      part.loaded();
      isAsking.set(false);
      if (received) widget.onAnswer?.(received);
      return received;
    } catch (failure) {
      if (isOvertaken()) return undefined;
      const lack = part.failed(failure);
      isAsking.set(false);
      widget.onFailure?.(failure);
      if (lack === 'answer') tell(failure);
      return undefined;
    }
  };

  inject(DestroyRef).onDestroy(() => latest++);
  // Load in an effect, because the widget's inputs are only set after its constructor has run.
  effect(() => void untracked(load));

  const isLoading = computed(() => isAsking() || part.missingReason() === 'connection');
  const hasFailed = computed(() => part.missingReason() === 'answer');
  const noData = computed(() => {
    if (widget.hidesOnFailure && hasFailed()) return 'hide';
    const received = answer();
    return received && widget.noData?.(received);
  });
  return { isLoading, hasFailed, problem, answer, noData, load, loadMissing: part.loadMissing };
}

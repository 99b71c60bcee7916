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

/** Beneath the heading that says what it is. */
const FAILED = 'En este momento no podemos obtener esta información, intente de nuevo más tarde.';

export interface LoadedWidget<Answer> {
  request: () => ObservableInput<Answer | undefined>;
  /** What the card shows of an answer that lists nothing; "hide" takes the card away. */
  noData?: (answer: Answer) => ApiErrorCardData | 'hide' | undefined;
  /** What the card says, or its key, of a failure without a text of its own. */
  failureText?: (failure: unknown) => string;
  /** After a failure the card disappears, and the page's banner says why. */
  hidesOnFailure?: true;
  onAnswer?: (answer: Answer) => void;
  onFailure?: (failure: unknown) => void;
}

/** For a widget that can't show anything of an answer without data: asking again may bring them. */
export function withData<Answer extends { data?: unknown }>(answer: Answer | undefined): Answer | undefined {
  if (answer && !answer.data) throw new Error('The answer holds no data');
  return answer;
}

export interface WidgetLoader<Answer = unknown> {
  /** Also while it waits for a connection. */
  readonly isLoading: Signal<boolean>;
  /** The last load was refused, or told nothing; the answer is of one before it. */
  readonly hasFailed: Signal<boolean>;
  /** What the card says of it. */
  readonly problem: Signal<string>;
  readonly answer: Signal<Answer | undefined>;
  readonly noData: Signal<ApiErrorCardData | 'hide' | undefined>;
  /** Gives the answer; nothing when there was none, or when another load overtook this one. */
  load(): Promise<Answer | undefined>;
  /** For the button of a card that has failed: one tap asks for all that its page lacks. */
  loadMissing(): void;
}

/**
 * Loads what one widget shows: when it is created, and whenever it is asked to.
 * The latest load wins. A widget belongs to the line for which it was created: after a switch it takes no answer.
 */
export function widgetLoader<Answer>(widget: LoadedWidget<Answer>): WidgetLoader<Answer> {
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
    // The banner reports its messages itself.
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
      // A record without a single value tells as little as an empty body.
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
  // By then the widget has what the host hands it.
  effect(() => void untracked(load));

  const isLoading = computed(() => isAsking() || part.lacks() === 'connection');
  const hasFailed = computed(() => part.lacks() === 'answer');
  const noData = computed(() => {
    if (widget.hidesOnFailure && hasFailed()) return 'hide';
    const received = answer();
    return received && widget.noData?.(received);
  });
  return { isLoading, hasFailed, problem, answer, noData, load, loadMissing: part.loadMissing };
}

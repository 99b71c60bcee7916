import { DestroyRef, type Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { type ObservableInput, from, lastValueFrom } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { failureText } from '@core/api/failure-text';
import { EventEmitService } from '@core/events/event-emit.service';
import { ownPageName } from '@core/ui/own-page';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';

export interface LoadedWidget<Answer> {
  request: () => ObservableInput<Answer | undefined>;
  /** What the card shows of an answer that lists nothing; "hide" takes the card away. */
  noData?: (answer: Answer) => ApiErrorCardData | 'hide' | undefined;
  /** Text or translation key for a failure without a text of its own. */
  failureText?: (failure: unknown) => string;
  onAnswer?: (answer: Answer) => void;
  onFailure?: (failure: unknown) => void;
}

/** For a widget that can't show anything of an answer without data: asking again may bring them. */
export function withData<Answer extends { data?: unknown }>(answer: Answer | undefined): Answer | undefined {
  if (answer && !answer.data) throw new Error('The answer holds no data');
  return answer;
}

export interface WidgetLoader<Answer = unknown> {
  readonly isLoading: Signal<boolean>;
  /** The last load failed; the answer is of one before it. */
  readonly hasFailed: Signal<boolean>;
  readonly answer: Signal<Answer | undefined>;
  readonly noData: Signal<ApiErrorCardData | 'hide' | undefined>;
  /** Gives the answer; nothing when there was none, or when another load overtook this one. */
  load(): Promise<Answer | undefined>;
}

/**
 * Loads what one widget shows: when it is created, and whenever it is asked to.
 * The latest load wins. A widget belongs to the line for which it was created: after a switch it takes no answer.
 */
export function widgetLoader<Answer>(widget: LoadedWidget<Answer>): WidgetLoader<Answer> {
  const accounts = inject(AccountsService);
  const eventEmit = inject(EventEmitService);
  const translate = inject(TranslateService);
  const pageName = ownPageName();
  const line = accounts.selectedAccountNumber();

  const isLoading = signal(true);
  const hasFailed = signal(false);
  const answer = signal<Answer | undefined>(undefined);
  let latest = 0;

  const showFailure = (failure: unknown) => {
    eventEmit.showAlert(translate.instant(failureText(failure, widget.failureText?.(failure))), 'error', pageName);
  };

  const load = async (): Promise<Answer | undefined> => {
    const turn = ++latest;
    const isOvertaken = () => turn !== latest || accounts.selectedAccountNumber() !== line;
    if (isOvertaken()) return undefined;
    isLoading.set(true);
    try {
      const received = await lastValueFrom(from(widget.request()), { defaultValue: undefined });
      if (isOvertaken()) return undefined;
      // A record without a single value tells as little as an empty body.
      if (received && !Object.values(received).some(Boolean)) throw new Error('The answer holds nothing to show');
      answer.set(received);
      // What was told of the failure is over, too.
      if (hasFailed()) eventEmit.hideAlert();
      hasFailed.set(false);
      isLoading.set(false);
      if (received) widget.onAnswer?.(received);
      return received;
    } catch (failure) {
      if (isOvertaken()) return undefined;
      hasFailed.set(true);
      isLoading.set(false);
      widget.onFailure?.(failure);
      showFailure(failure);
      return undefined;
    }
  };

  inject(DestroyRef).onDestroy(() => latest++);
  // By then the widget has what the host hands it.
  effect(() => void untracked(load));

  const noData = computed(() => {
    const received = answer();
    return received && widget.noData?.(received);
  });
  return { isLoading, hasFailed, answer, noData, load };
}

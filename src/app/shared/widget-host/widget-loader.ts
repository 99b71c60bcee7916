import { DestroyRef, type Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { EventEmitService } from '@core/events/event-emit.service';
import { dayBeforeToday } from '@core/format/dates';
import { ownPageName } from '@core/ui/own-page';
import { pagePart } from '@core/ui/page-parts';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';

/** Default message of a widget that failed to load. "Esta información" refers to the title above the message. */
const FAILED = 'En este momento no podemos obtener esta información, intente de nuevo más tarde.';

export interface WidgetLoaderOptions<Answer> {
  /** Returns undefined if the widget has nothing to load. */
  request: () => Promise<Answer | undefined> | undefined;
  /**
   * Returns the message that the widget shows if the back end's answer has no content, or "hide" to remove the widget.
   */
  noData?: (answer: Answer) => ApiErrorCardData | 'hide' | undefined;
  /** Returns the message for a failed request if the back end gives no reason. It is a text or its translation key. */
  failureText?: (failure: unknown) => string;
  /** If true, a widget that fails to load disappears, and the banner of the page shows the reason. */
  hidesOnFailure?: true;
  onAnswer?: (answer: Answer) => void;
  onFailure?: (failure: unknown) => void;
}

/**
 * Throws if the back end's answer has no data. Widgets that can't show such an answer use this function, so that the
 * user can load them again.
 */
export function withData<Answer extends { data?: unknown }>(answer: Answer | undefined): Answer | undefined {
  if (answer && !answer.data) throw new Error('The answer holds no data');
  return answer;
}

export interface WidgetLoader<Answer = unknown> {
  /** True while the widget is loading, and also while it waits for a connection. */
  readonly isLoading: Signal<boolean>;
  /** Whether the widget failed to load the last time. `answer` may still contain the result of an earlier load. */
  readonly hasFailed: Signal<boolean>;
  /** Message that the widget shows after a failure. */
  readonly problem: Signal<string>;
  readonly answer: Signal<Answer | undefined>;
  /** Day on which the answer was loaded, such as "31 dic", if the widget still shows it on a later day. */
  readonly formerDay: Signal<string>;
  readonly noData: Signal<ApiErrorCardData | 'hide' | undefined>;
  /**
   * Loads the widget's content and resolves with the back end's answer. Resolves with `undefined` if no answer arrived,
   * or if the widget was loaded again meanwhile.
   */
  load(): Promise<Answer | undefined>;
  /**
   * Loads all missing content of the page, not only that of this widget. The button of a widget that failed to load
   * calls it.
   */
  loadMissing(): void;
}

/**
 * Loads the content of a widget when the widget is created, at each call of `load`, and when the user returns to old
 * content, which stays visible until the answer arrives. If several loads overlap, only the latest one counts. After the
 * user has switched to another account, the widget ignores all answers.
 */
export function widgetLoader<Answer>(widget: WidgetLoaderOptions<Answer>): WidgetLoader<Answer> {
  const accounts = inject(AccountsService);
  const tracking = inject(TrackingService);
  const translate = inject(TranslateService);
  const eventEmit = inject(EventEmitService);
  const pageName = ownPageName();
  const line = accounts.selectedAccountNumber();

  const part = pagePart(() => load(true), { ages: true });
  const isAsking = signal(true);
  /** True while the widget shows its former answer, because it loads anew or waits for the connection. */
  const isKept = signal(false);
  const problem = signal('');
  const answer = signal<Answer | undefined>(undefined);
  const formerDay = signal('');
  let loadedAt = new Date();
  let latest = 0;

  const tell = (failure: unknown) => {
    const message: string = translate.instant(failureText(failure, widget.failureText?.(failure) ?? FAILED));
    problem.set(message);
    // The page's banner reports its messages to analytics by itself. Report the error message here only if the widget
    // shows it.
    if (widget.hidesOnFailure) return eventEmit.showAlert(message, 'error', pageName);
    tracking.segmentTrack('Message Displayed', { message, message_type: 'error' });
  };

  const load = async (keepsContent = false): Promise<Answer | undefined> => {
    const turn = ++latest;
    const isOvertaken = () => turn !== latest || accounts.selectedAccountNumber() !== line;
    if (isOvertaken()) {
      part.loaded();
      return undefined;
    }
    const hasContent = answer() !== undefined && !isAsking() && (isKept() || !part.missingReason());
    isKept.set(keepsContent && hasContent);
    isAsking.set(!isKept());
    if (isKept()) formerDay.set(dayBeforeToday(loadedAt));
    try {
      const received = await widget.request();
      if (isOvertaken()) return undefined;
      // Treat an answer whose values are all empty like an answer without a body.
      if (received && !Object.values(received).some(Boolean)) throw new Error('The answer holds nothing to show');
      // Keep an equal answer, because a new one could undo what the user has chosen or typed in the widget.
      const staysSame = isKept() && (!received || JSON.stringify(received) === JSON.stringify(answer()));
      if (!staysSame) answer.set(received);
      loadedAt = new Date();
      formerDay.set('');
      isKept.set(false);
      part.loaded();
      isAsking.set(false);
      if (received) widget.onAnswer?.(received);
      return received;
    } catch (failure) {
      if (isOvertaken()) return undefined;
      const lack = part.failed(failure);
      if (lack === 'answer') isKept.set(false);
      isAsking.set(false);
      widget.onFailure?.(failure);
      if (lack === 'answer') tell(failure);
      return undefined;
    }
  };

  inject(DestroyRef).onDestroy(() => latest++);
  // Load the widget's content in an effect, because the inputs of the widget are set only after its constructor has
  // run.
  effect(() => void untracked(load));

  const isLoading = computed(() => isAsking() || (part.missingReason() === 'connection' && !isKept()));
  const hasFailed = computed(() => part.missingReason() === 'answer');
  const noData = computed(() => {
    if (widget.hidesOnFailure && hasFailed()) return 'hide';
    const received = answer();
    return received && widget.noData?.(received);
  });
  return {
    isLoading,
    hasFailed,
    problem,
    answer,
    formerDay: formerDay.asReadonly(),
    noData,
    load: () => load(),
    loadMissing: part.loadMissing,
  };
}

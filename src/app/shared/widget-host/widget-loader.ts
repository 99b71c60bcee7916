import { DestroyRef, type Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { type ObservableInput, filter, from, lastValueFrom, skip } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { failureText } from '@core/api/failure-text';
import { DataEventsService } from '@core/events/data-events.service';
import { EventEmitService } from '@core/events/event-emit.service';
import type { ComponentName } from '@core/names/components';
import { pageNameOf } from '@core/names/page-name';
import { WidgetRegistryService } from '@core/session/widget-registry.service';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';

export interface LoadedWidget<Answer> {
  request: () => ObservableInput<Answer | undefined>;
  /** The name by which a purchase asks the widget to load again; without one it never does. */
  name?: ComponentName;
  /** Tells widgets of the same name apart: each loads once a refresh. */
  reloadKey?: () => string;
  /** What the card shows of an answer that lists nothing; "hide" takes the card away. */
  noData?: (answer: Answer) => ApiErrorCardData | 'hide' | undefined;
  /** Text or translation key for a failure without a text of its own. */
  failureText?: () => string;
  onAnswer?: (answer: Answer) => void;
  onFailure?: (failure: unknown) => void;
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
 * Loads what one widget shows: when it is created, after a purchase, and whenever it is asked to.
 * The latest load wins. A widget belongs to the line for which it was created: after a switch it takes no answer.
 */
export function widgetLoader<Answer>(widget: LoadedWidget<Answer>): WidgetLoader<Answer> {
  const accounts = inject(AccountsService);
  const registry = inject(WidgetRegistryService);
  const eventEmit = inject(EventEmitService);
  const translate = inject(TranslateService);
  const pageName = pageNameOf(inject(Router).url);
  const line = accounts.selectedAccountNumber();

  const isLoading = signal(true);
  const hasFailed = signal(false);
  const answer = signal<Answer | undefined>(undefined);
  let latest = 0;

  const showFailure = (failure: unknown) => {
    const message = translate.instant(failureText(failure, widget.failureText?.()));
    // For the page that holds the widget, which may not be in front any more.
    eventEmit.eventEmit({
      eventId: 'show_alert',
      eventType: 'alert',
      data: { message, type: 'error', show: true, pageName },
    });
  };

  const load = async (): Promise<Answer | undefined> => {
    const turn = ++latest;
    const isOvertaken = () => turn !== latest || accounts.selectedAccountNumber() !== line;
    if (isOvertaken()) return undefined;
    if (widget.name) registry.componentLoadedInInit(widget.name);
    isLoading.set(true);
    try {
      const received = await lastValueFrom(from(widget.request()), { defaultValue: undefined });
      if (isOvertaken()) return undefined;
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

  inject(DataEventsService)
    .getDataEvent('update_cards_data')
    // What was asked for before this widget was there is no news to it.
    .pipe(
      skip(1),
      filter((name) => name !== null && name === widget.name),
      takeUntilDestroyed(),
    )
    .subscribe((name) => {
      const key = widget.reloadKey?.() ?? name ?? '';
      if (registry.isUpdateCallRegistered(key)) return;
      registry.registerUpdateCall(key);
      void load();
    });

  const noData = computed(() => {
    const received = answer();
    return received && widget.noData?.(received);
  });
  return { isLoading, hasFailed, answer, noData, load };
}

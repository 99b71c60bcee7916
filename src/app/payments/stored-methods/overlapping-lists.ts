import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, skip } from 'rxjs';
import { DataEventsService } from '@core/events/data-events.service';
import type { WidgetLoader } from '@shared/widget-host/widget-loader';

/**
 * Reloads a list when the other one has changed: the list of stored cards, or the list of payment methods for the
 * account's bills. A card can be in both. Returns a function that the list calls after its own change. This function
 * reloads both lists, and resolves with the answer for the list that called it.
 */
export function reloadWithOverlappingLists<Answer>({ load }: WidgetLoader<Answer>): () => Promise<Answer | undefined> {
  const dataEvents = inject(DataEventsService);
  let latest: Promise<Answer | undefined> = Promise.resolve(undefined);
  dataEvents
    .getDataEvent('add_card')
    // The first event repeats the last change of the stored cards. Skip it, because this list loads by itself when it
    // is created.
    .pipe(skip(1), filter(Boolean), takeUntilDestroyed())
    .subscribe(() => (latest = load()));
  return () => {
    dataEvents.setDataEvent('add_card', 'add_card');
    return latest;
  };
}

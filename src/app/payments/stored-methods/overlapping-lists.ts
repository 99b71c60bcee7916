import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, skip } from 'rxjs';
import { DataEventsService } from '@core/events/data-events.service';
import type { WidgetLoader } from '@shared/widget-host/widget-loader';

/**
 * Keeps the lists of stored cards and of subscriptions up to date. A card can be in both, so both lists reload when
 * either one changes something. Returns the function that a list calls after its own change. It resolves with the new
 * answer for that list.
 */
export function reloadWithOverlappingLists<Answer>({ load }: WidgetLoader<Answer>): () => Promise<Answer | undefined> {
  const dataEvents = inject(DataEventsService);
  let latest: Promise<Answer | undefined> = Promise.resolve(undefined);
  dataEvents
    .getDataEvent('add_card')
    // Skip the event's current value, which was set before this list was created.
    .pipe(skip(1), filter(Boolean), takeUntilDestroyed())
    .subscribe(() => (latest = load()));
  return () => {
    dataEvents.setDataEvent('add_card', 'add_card');
    return latest;
  };
}

import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, skip } from 'rxjs';
import { DataEventsService } from '@core/events/data-events.service';
import type { WidgetLoader } from '@shared/widget-host/widget-loader';

/**
 * Lists of what the customer keeps show parts of each other: when one of them changes something, all load again.
 * Gives what a list calls then; it resolves with the list's own new answer.
 */
export function sharedReload<Answer>({ load }: WidgetLoader<Answer>): () => Promise<Answer | undefined> {
  const dataEvents = inject(DataEventsService);
  let latest: Promise<Answer | undefined> = Promise.resolve(undefined);
  dataEvents
    .getDataEvent('add_card')
    // What changed before this list was made is no news to it.
    .pipe(skip(1), filter(Boolean), takeUntilDestroyed())
    .subscribe(() => (latest = load()));
  return () => {
    dataEvents.setDataEvent('add_card', 'add_card');
    return latest;
  };
}

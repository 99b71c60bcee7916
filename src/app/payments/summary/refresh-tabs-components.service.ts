import { Injectable, inject } from '@angular/core';
import { DataEventsService } from '@core/events/data-events.service';
import type { ComponentName } from '@core/names/components';
import { WidgetRegistryService } from '@core/session/widget-registry.service';

/** Asks the widgets of the account's tabs to load again. Those that were never shown load by themselves. */
@Injectable({ providedIn: 'root' })
export class RefreshTabsComponentsService {
  private readonly dataEvents = inject(DataEventsService);
  private readonly registry = inject(WidgetRegistryService);

  refreshByComponentName(
    dataEventKey: 'update_cards_data' | 'update_billing_card',
    componentNames: readonly ComponentName[],
  ): void {
    for (const name of componentNames) {
      if (this.registry.isComponentLoaded(name)) this.dataEvents.setDataEvent(dataEventKey, name);
    }
  }
}

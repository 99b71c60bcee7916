import { inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { NetworkInfo } from '@platform/device-info';
import { EMPTY, type Observable, merge, repeat, switchMap, timer } from 'rxjs';
import { EventsService } from '@core/events/events.service';
import { LayoutService } from '@core/ui/layout.service';
import { PageParts } from '@core/ui/page-parts';
import { whenOld } from '@core/ui/when-page-visible';

/**
 * Emits when the list of accounts has to load again: the connection has been back for a while, the user returned to the
 * app (in browsers only if the list is old), or a deep link arrived.
 */
export function reloadTriggers(): Observable<unknown> {
  const network = inject(NetworkInfo);
  const parts = inject(PageParts);
  // Don't load the list again if the user has tried to open a page while offline, because that page opens by itself
  // once the connection is back.
  const isBack = () => network.isOnline() && !parts.isOpening();
  const reconnected = network.changes.pipe(switchMap(() => (isBack() ? timer(3000) : EMPTY)));
  const resumed: Observable<unknown> = inject(LayoutService).isPlatformBrowser()
    ? whenOld.pipe(repeat())
    : inject(Platform).resume;
  return merge(reconnected, resumed, inject(EventsService).on('link_received'));
}

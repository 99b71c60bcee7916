import { Injectable, inject } from '@angular/core';
import { NavigationCancel, NavigationEnd, NavigationError, RouteConfigLoadStart, Router } from '@angular/router';
import { exhaustMap, filter, firstValueFrom, takeUntil, timer } from 'rxjs';
import { ReadingService } from '@core/ui/reading.service';

/** Milliseconds. What the browser has comes sooner. */
const AT_HAND = 200;

/** A page whose script is still on its way after a tap: that is seen, and the tap doesn't have to be repeated. */
@Injectable({ providedIn: 'root' })
export class PageScripts {
  private readonly reading = inject(ReadingService);
  private readonly router = inject(Router);

  begin(): void {
    const { events } = this.router;
    const ends = events.pipe(
      filter(
        (event) =>
          event instanceof NavigationEnd || event instanceof NavigationCancel || event instanceof NavigationError,
      ),
    );
    events
      .pipe(
        filter((event) => event instanceof RouteConfigLoadStart),
        exhaustMap(() => timer(AT_HAND).pipe(takeUntil(ends))),
      )
      .subscribe(() => {
        const { hasOutlines } = this.reading;
        void this.reading.during(() => firstValueFrom(ends), { hasOutlines: hasOutlines() });
      });
  }
}

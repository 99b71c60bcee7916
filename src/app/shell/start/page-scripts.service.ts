import { Injectable, inject } from '@angular/core';
import { NavigationCancel, NavigationEnd, NavigationError, RouteConfigLoadStart, Router } from '@angular/router';
import { exhaustMap, filter, firstValueFrom, takeUntil, timer } from 'rxjs';
import { ReadingService } from '@core/ui/reading.service';

/**
 * Milliseconds to wait before the progress bar appears. Scripts from the browser's cache load sooner, and need no bar.
 */
const AT_HAND = 200;

/** Shows the progress bar while the script of the next page loads, so that users see that their tap worked. */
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

import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, merge } from 'rxjs';
import { DataEventsService } from '../events/data-events.service';

/**
 * The page in front, for as long as it is. A question belongs to the page that asked it: what comes too late for that
 * would stand above another one, and be answered for that.
 */
@Injectable({ providedIn: 'root' })
export class FrontPageService {
  private visit = new AbortController();

  constructor() {
    // The first is told when a way to another page begins, and at the end of the session.
    const left = inject(DataEventsService).getDataEvent('close_popup').pipe(filter(Boolean));
    const arrived = inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd));
    merge(left, arrived).subscribe(() => {
      this.visit.abort();
      this.visit = new AbortController();
    });
  }

  /** Aborted when the page that is in front now is left. Whoever waits before they ask notes it before they wait. */
  get stay(): AbortSignal {
    return this.visit.signal;
  }
}

/** What lies over a page goes with it. While it does, no tap counts. */
export function closeWithPage(overlay: HTMLIonModalElement | HTMLIonAlertElement, page: AbortSignal): void {
  const leave = () => {
    overlay.inert = true;
    void overlay.dismiss();
  };
  if (page.aborted) leave();
  else page.addEventListener('abort', leave, { once: true });
}

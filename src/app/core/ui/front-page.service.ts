import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { DataEventsService } from '../events/data-events.service';

/**
 * The page in front, for as long as it is. A question belongs to the page that asked it: what comes too late for that
 * would stand above another one, and be answered for that.
 */
@Injectable({ providedIn: 'root' })
export class FrontPageService {
  private readonly router = inject(Router);
  private visit = new AbortController();
  /** Address of the page that the visit belongs to. */
  private address = this.router.url;

  constructor() {
    // Sent when a way to another page begins, and at the end of the session.
    const left = inject(DataEventsService).getDataEvent('close_popup').pipe(filter(Boolean));
    left.subscribe(() => this.endVisit());
    this.router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(() => this.followRouter());
  }

  /** Aborted when the page that is in front now is left. Whoever waits before they ask notes it before they wait. */
  get stay(): AbortSignal {
    this.followRouter();
    return this.visit.signal;
  }

  /** A page may ask as soon as it is created: the router has its address by then, but reports the arrival later. */
  private followRouter(): void {
    if (this.address === this.router.url) return;
    this.address = this.router.url;
    this.endVisit();
  }

  private endVisit(): void {
    this.visit.abort();
    this.visit = new AbortController();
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

import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { DataEventsService } from '../events/data-events.service';

/**
 * Tells when the user leaves the open page. Its questions then close, or don't appear at all, because the user would
 * take them for questions of the next page.
 */
@Injectable({ providedIn: 'root' })
export class PageVisitService {
  private readonly router = inject(Router);
  private visit = new AbortController();
  /** Address of the open page. If the router has another address, the user has left the page. */
  private address = this.router.url;

  constructor() {
    // Listen for the event "close_popup". Other parts of the app send it when another page begins to open, and when the
    // session ends.
    const left = inject(DataEventsService).getDataEvent('close_popup').pipe(filter(Boolean));
    left.subscribe(() => this.endVisit());
    this.router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(() => this.followRouter());
  }

  /**
   * Signal that aborts when the user leaves the open page. Code that waits before it opens a dialog reads this signal
   * before it waits, so that the dialog doesn't open on another page.
   */
  get leaveSignal(): AbortSignal {
    this.followRouter();
    return this.visit.signal;
  }

  /**
   * Ends the visit to the previous page if the address has changed. `leaveSignal` calls this method, too, because a new
   * page may read the signal before the router reports that the page has opened.
   */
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

/** Closes a modal or an alert when the user leaves its page. Taps on it are ignored while it closes. */
export function closeWithPage(overlay: HTMLIonModalElement | HTMLIonAlertElement, page: AbortSignal): void {
  const leave = () => {
    overlay.inert = true;
    void overlay.dismiss();
  };
  if (page.aborted) leave();
  else page.addEventListener('abort', leave, { once: true });
}

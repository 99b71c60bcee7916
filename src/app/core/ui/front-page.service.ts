import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { DataEventsService } from '../events/data-events.service';

/**
 * Tells when the user leaves the open page. A question of that page must then close or not appear at all, because the
 * user would take it for a question of the next page.
 */
@Injectable({ providedIn: 'root' })
export class FrontPageService {
  private readonly router = inject(Router);
  private visit = new AbortController();
  /** Address of the page that `visit` belongs to. */
  private address = this.router.url;

  constructor() {
    // "close_popup" is sent when a navigation to another page begins, and at the end of the session.
    const left = inject(DataEventsService).getDataEvent('close_popup').pipe(filter(Boolean));
    left.subscribe(() => this.endVisit());
    this.router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(() => this.followRouter());
  }

  /**
   * Signal that aborts when the user leaves the open page. Code that has to wait before it asks a question reads this
   * signal before it waits.
   */
  get leaveSignal(): AbortSignal {
    this.followRouter();
    return this.visit.signal;
  }

  /**
   * Starts a new visit if the address has changed. `leaveSignal` can't rely on the `NavigationEnd` event: a page may
   * ask a question while it is being created, which is before that event.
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

/** Closes an overlay when its page is left. Taps on the overlay are ignored while it closes. */
export function closeWithPage(overlay: HTMLIonModalElement | HTMLIonAlertElement, page: AbortSignal): void {
  const leave = () => {
    overlay.inert = true;
    void overlay.dismiss();
  };
  if (page.aborted) leave();
  else page.addEventListener('abort', leave, { once: true });
}

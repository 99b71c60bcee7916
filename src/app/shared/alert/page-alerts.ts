import { ElementRef, type Signal, computed, effect, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { failureText } from '@core/api/failure-text';
import { EventEmitService } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import type { PageAlert } from '@core/ui/alerts.service';
import { ownPageName } from '@core/ui/own-page';
import { PageParts } from '@core/ui/page-parts';

/**
 * Shows in the page's banner the messages that widgets and other classes send to the page by its name. It is meant for
 * tabs and the pages below them. All messages disappear when the user leaves the page, except the one about a missing
 * connection, which stays until the connection is back.
 */
export function pageAlerts(alert: Signal<PageAlert>): void {
  connectionNotice(alert);
  const eventEmit = inject(EventEmitService);
  const pageName = ownPageName();
  const latest = toSignal(eventEmit.eventEmit$);

  effect(() => {
    const event = latest();
    if (event?.alert?.pageName === pageName) alert().show(event.alert.type, event.alert.message);
    else if (event) alert().hideAlert();
  });
  inject(EventsService)
    .on('alert_component')
    .pipe(takeUntilDestroyed())
    .subscribe(() => alert().hideAlert());
  inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.addEventListener('ionViewWillLeave', () => {
    alert().hideAlert();
    // Hide the latest message only if it was sent to this page: the next page may already have received its own.
    if (latest()?.alert?.pageName === pageName) eventEmit.hideAlert();
  });
}

/**
 * Returns a function that shows in the page's banner why an action has failed. If the connection is missing, the banner
 * says so until the connection is back. Then `again` is called to repeat the action: pass it only if the action neither
 * pays nor changes anything.
 */
export function failureNotice(alert: Signal<PageAlert>): (failure: unknown, again?: () => unknown) => void {
  connectionNotice(alert);
  const parts = inject(PageParts);
  const translate = inject(TranslateService);
  return (failure, again) => {
    const waits = again ? parts.openOnceConnected(failure, again) : parts.reportLostConnection(failure);
    if (!waits) alert().show('error', translate.instant(failureText(failure)));
  };
}

/** Shows in the page's banner that the connection is missing. `pageAlerts` and `failureNotice` include this. */
export function connectionNotice(alert: Signal<PageAlert>): void {
  const parts = inject(PageParts);
  const translate = inject(TranslateService);
  const pageName = ownPageName();
  const isUnconnected = computed(() => parts.needsConnection(pageName));
  effect(() => alert().keepShowing(isUnconnected() ? translate.instant('OFFLINE_SCREEN.TITLE') : undefined));
}

import { ElementRef, type Signal, effect, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { type EmittedEvent, EventEmitService } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import { AlertsService, type PageAlert } from '@core/ui/alerts.service';
import { ownPageName } from '@core/ui/own-page';

type AlertEvent = Extract<EmittedEvent, { eventType: 'alert' }>;

/**
 * Shows in the banner of a tab, or of a page below one, what its widgets and others tell it by its name.
 * Nothing of it is left when the user comes back.
 */
export function pageAlerts(alert: Signal<PageAlert>): void {
  const alerts = inject(AlertsService);
  const eventEmit = inject(EventEmitService);
  const pageName = ownPageName();
  const isAlert = (event: EmittedEvent): event is AlertEvent => event.eventType === 'alert';
  const latest = toSignal(eventEmit.eventEmit$.pipe(filter(isAlert)));

  effect(() => {
    const event = latest();
    if (event) alerts.showHideAlert(event, pageName, alert());
  });
  inject(EventsService)
    .on('alert_component')
    .pipe(takeUntilDestroyed())
    .subscribe(() => alert().hideAlert());
  inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.addEventListener('ionViewWillLeave', () => {
    alert().hideAlert();
    // The next page may have been told something already.
    if (latest()?.data.pageName === pageName) eventEmit.hideAlert();
  });
}

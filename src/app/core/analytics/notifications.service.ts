/*
 * Reports a click on the bell as an analytics event, and then goes to the page of notifications.
 */
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { EngagementService } from './engagement.service';
import { TrackingService } from './tracking.service';
import { RouteNames } from '../names/routes';

/** Opens the notifications from the bell in the headers and the menu. */
@Injectable({ providedIn: 'root' })
export class NotificationsService {
  private readonly router = inject(Router);
  private readonly tracking = inject(TrackingService);
  private readonly engagement = inject(EngagementService);

  navigateToNotifications(): Promise<boolean> {
    // The event contains the number of cards not viewed yet, or 0 while that number is null or
    // undefined.
    this.tracking.segmentTrack('Notifications Icon Clicked', {
      count_new_notifications: this.engagement.unviewedCardCount() ?? 0,
      journey: 'notifications',
    });
    // Resolves to false if the router doesn't complete the navigation, for example because a guard
    // refuses it.
    return this.router.navigateByUrl(`/${RouteNames.notifications}`);
  }
}

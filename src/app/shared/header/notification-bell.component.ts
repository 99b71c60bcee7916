import { Component, inject } from '@angular/core';
import { EngagementService } from '@core/analytics/engagement.service';
import { AppConfigurationService } from '@core/tabs/app-configuration.service';
import { NotificationsService } from '@core/analytics/notifications.service';
import { ReadingService } from '@core/ui/reading.service';
import { CountBadgeComponent } from './count-badge.component';

/** Opens the notification centre, where there is one. */
@Component({
  selector: 'kelda-notification-bell',
  imports: [CountBadgeComponent],
  template: `
    @if (configuration.getConfigApiEnableStatusByKey('notification_center')) {
      <button type="button" id="notification" class="icon-button" (click)="notifications.navigateToNotifications()">
        <img src="assets/imgs/notification.png" alt="Notificaciones" />
        <kelda-count-badge [count]="unviewed()" />
      </button>
    }
  `,
  styles: `
    // Its picture is dark, for the menu.
    img {
      filter: brightness(0) invert(1);
    }
  `,
  styleUrl: './header-button.scss',
  // The page of the notifications must not open above another that is on its way.
  host: { '[class.always-usable]': '!reading.hasBar()' },
})
export class NotificationBellComponent {
  protected readonly configuration = inject(AppConfigurationService);
  protected readonly reading = inject(ReadingService);
  protected readonly notifications = inject(NotificationsService);
  protected readonly unviewed = inject(EngagementService).unviewedCardCount;
}

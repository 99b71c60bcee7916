import { Component, inject } from '@angular/core';
import { EngagementService } from '@core/analytics/engagement.service';
import { AppConfigurationService } from '@core/tabs/app-configuration.service';
import { NotificationsService } from '@core/analytics/notifications.service';
import { ReadingService } from '@core/ui/reading.service';
import { CountBadgeComponent } from './count-badge.component';

/** Button that opens the notification centre. It is hidden if the app's configuration switches the centre off. */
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
    // Turn the picture white for the dark header. The file itself is dark, because the side menu shows it on a light
    // background.
    img {
      filter: brightness(0) invert(1);
    }
  `,
  styleUrl: './header-button.scss',
  // Keep the button usable while the current page loads its data. Disable it while the progress bar shows that another
  // page is about to open, because both pages would open.
  host: { '[class.always-usable]': '!reading.hasBar()' },
})
export class NotificationBellComponent {
  protected readonly configuration = inject(AppConfigurationService);
  protected readonly reading = inject(ReadingService);
  protected readonly notifications = inject(NotificationsService);
  protected readonly unviewed = inject(EngagementService).unviewedCardCount;
}

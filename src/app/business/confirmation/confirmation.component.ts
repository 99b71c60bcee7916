/*
 * Builds one translated sentence from the hand-over of the invitation, shows it and reports the
 * same sentence to analytics. The only way on that the class offers leads back to the user list.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { RouteNames } from '@core/names/routes';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageData } from '@core/ui/page-entry';
import { TabheaderComponent } from '@shared/account-header/tabheader.component';
import { confirmationHandOver } from '../hand-overs';

/** Page that opens after the owner has invited another user to an account. It asks the owner to inform this user. */
@Component({
  selector: 'kelda-confirmation',
  imports: [IonButton, IonContent, TabheaderComponent, TranslatePipe],
  templateUrl: './confirmation.component.html',
  styleUrl: './confirmation.component.scss',
})
export class ConfirmationComponent {
  private readonly navigator = inject(NavigatorService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /**
   * `instant` translates once, while the component is created. The handed-over object supplies the
   * placeholder values, so `{ firstName: 'Ana' }` fills a `firstName` placeholder with "Ana".
   */
  protected readonly text: string = inject(TranslateService).instant(
    'USERS.CONFIRMATION_TEXT',
    pageData(confirmationHandOver)(),
  );

  constructor() {
    // Field initializers run before the constructor body, so `text` is already set here.
    const message = { message: this.text, message_type: 'success' };
    inject(TrackingService).segmentTrack('Message Displayed', message);
  }

  protected goToUserRole(): void {
    void this.navigator.backTo(`/${RouteNames.users}`);
  }
}

import { Component, booleanAttribute, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { showAppReview } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';

/**
 * Replaces the app while its back end is under maintenance, or in a browser that can't run the app. The component that
 * shows this screen removes it when the app's configuration says that the maintenance is over.
 */
@Component({
  selector: 'kelda-app-under-maintenance',
  imports: [IonButton, IonSpinner, TranslatePipe],
  templateUrl: './app-under-maintenance.component.html',
  styleUrl: './app-under-maintenance.component.scss',
})
export class AppUnderMaintenanceComponent {
  private readonly configuration = inject(ConfigurationApiService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /** Text about the maintenance, from the back end's configuration of the app. */
  readonly text = input('');
  readonly isInValidBrowser = input(false, { transform: booleanAttribute });
  protected readonly isTrying = signal(false);

  /**
   * Loads the app's configuration again, because the maintenance may be over. If the request fails, this screen stays,
   * and the user can try again.
   */
  protected async retry(): Promise<void> {
    this.isTrying.set(true);
    const answer = await this.configuration.checkAppUpdateVersion().catch(() => undefined);
    this.isTrying.set(false);
    if (answer) showAppReview.set(answer.app_review?.enable === false ? 'false' : 'true');
  }
}

import { Component, ElementRef, booleanAttribute, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { SurveyService } from '@core/analytics/survey.service';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { EventsService } from '@core/events/events.service';
import { isSiteUnderMaintenance, showAppReview } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';

/** In place of the app while its back end is under maintenance, or in a browser that can't run it. */
@Component({
  selector: 'kelda-app-under-maintenance',
  imports: [IonButton, TranslatePipe],
  templateUrl: './app-under-maintenance.component.html',
  styleUrl: './app-under-maintenance.component.scss',
})
export class AppUnderMaintenanceComponent {
  private readonly configuration = inject(ConfigurationApiService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly events = inject(EventsService);
  private readonly loading = inject(LoadingService);
  private readonly survey = inject(SurveyService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /** The message of the back end's configuration. */
  readonly text = input('');
  readonly isInValidBrowser = input(false, { transform: booleanAttribute });
  /** Told when the maintenance is over. */
  readonly onDismiss = input<() => void>();

  protected async retry(): Promise<void> {
    const ask = () => this.configuration.checkAppUpdateVersion().catch(() => undefined);
    const answer = await this.loading.during('maintenance-1', ask);
    if (!answer) return;
    const isOver = !answer.maintenance?.enable;
    if (isOver) isSiteUnderMaintenance.set('false');
    showAppReview.set(answer.app_review?.enable === false ? 'false' : 'true');
    this.survey.updateMedaliaMaintainanceMode();
    if (isOver) this.dismiss();
  }

  private dismiss(): void {
    this.events.publish('toggleUnderMaintenance', { status: true });
    void this.element.nativeElement.closest('ion-modal')?.dismiss();
    this.onDismiss()?.();
  }
}

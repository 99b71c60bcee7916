import { Component, afterNextRender, computed, inject, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DELETE_USER_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { getLabel, isOffered, listOf } from '@core/format/values';
import { ReadingService } from '@core/ui/reading.service';
import { ModalsService } from '@core/ui/modals.service';
import { OnePress } from '@shared/forms/one-press';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { DeleteConfirmationComponent } from './delete-confirmation.component';
import { DeletionService, type DeletionTemplate } from './deletion.service';

/** What it means to leave for good, and the way to do it. */
@Component({
  selector: 'kelda-delete-account',
  imports: [IonButton, PageFrameComponent, TranslatePipe],
  templateUrl: './delete-account.component.html',
  styleUrl: './delete-account.component.scss',
})
export class DeleteAccountComponent {
  private readonly deletion = inject(DeletionService);
  private readonly reading = inject(ReadingService);
  private readonly modals = inject(ModalsService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);

  protected readonly configData = signal<DeletionTemplate | undefined>(undefined);
  protected readonly hasFailed = signal(false);
  protected readonly title = computed(() => getLabel(this.configData()?.title, 'PROFILE.DELETE_ACCOUNT_LABEL'));
  protected readonly details = computed(() => listOf(this.configData()?.details).filter(({ show }) => show));
  protected readonly isOffered = isOffered;
  protected readonly press = new OnePress();

  constructor() {
    // A failure needs the banner.
    afterNextRender(() => void this.getDeleteConfig());
  }

  protected onDeleteAccount(config: DeletionTemplate): void {
    this.tracking.segmentTrack('Delete Clicked', DELETE_USER_JOURNEY);
    const question = {
      component: DeleteConfirmationComponent,
      componentProps: { config },
      cssClass: 'auto-height',
      htmlAttributes: { 'aria-label': config.actions?.delete?.label },
    };
    void this.press.run(() => this.modals.ask(question));
  }

  protected async getDeleteConfig(): Promise<void> {
    this.frame().hideAlert();
    this.hasFailed.set(false);
    try {
      this.configData.set(await this.reading.during(() => this.deletion.template()));
    } catch (failure) {
      this.hasFailed.set(true);
      this.frame().show('error', this.translate.instant(failureText(failure)));
    }
  }
}

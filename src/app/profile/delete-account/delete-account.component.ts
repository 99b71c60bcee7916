/*
 * Loads the page's texts from the back end after the first render and derives the title and the
 * visible details from them. Pressing the button deletes nothing yet: it records an analytics
 * event and opens the confirmation dialog, which does the deletion. The dialog receives the
 * template that this page already loaded, so it needs no request for its own texts.
 */
import { Component, afterNextRender, computed, inject, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { DELETE_USER_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { getLabel, isOffered, listOf } from '@core/format/values';
import { ModalsService } from '@core/ui/modals.service';
import { connectionNotice } from '@shared/alert/page-alerts';
import { pageContent } from '@shared/alert/page-content';
import { OnePress } from '@shared/forms/one-press';
import { OutlineComponent } from '@shared/outline/outline.component';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { DeleteConfirmationComponent } from './delete-confirmation.component';
import { DeletionService, type DeletionTemplate } from './deletion.service';

/** Page that explains the consequences of deleting the user, with a button to do so. */
@Component({
  selector: 'kelda-delete-account',
  imports: [IonButton, OutlineComponent, PageFrameComponent, TranslatePipe],
  templateUrl: './delete-account.component.html',
  styleUrl: './delete-account.component.scss',
})
export class DeleteAccountComponent {
  private readonly deletion = inject(DeletionService);
  private readonly modals = inject(ModalsService);
  private readonly tracking = inject(TrackingService);
  private readonly frame = viewChild.required(PageFrameComponent);

  /**
   * Takes the signal `frame` itself, not its value, because a required view query throws if it is
   * read before the view exists.
   */
  protected readonly reading = pageContent(this.frame, () => this.deletion.template());
  protected readonly configData = this.reading.content;
  protected readonly title = computed(() => getLabel(this.configData()?.title, 'PROFILE.DELETE_ACCOUNT_LABEL'));
  /**
   * An entry without `show` is hidden, just like one with `show: false`.
   */
  protected readonly details = computed(() => listOf(this.configData()?.details).filter(({ show }) => show));
  protected readonly isOffered = isOffered;
  protected readonly press = new OnePress();

  constructor() {
    connectionNotice(this.frame);
    // Load the page's texts once the banner exists, because the banner shows a failure of the request.
    afterNextRender(() => void this.reading.load());
  }

  protected onDeleteAccount(config: DeletionTemplate): void {
    this.tracking.segmentTrack('Delete Clicked', DELETE_USER_JOURNEY);
    const question = {
      component: DeleteConfirmationComponent,
      componentProps: { config },
      cssClass: 'auto-height',
      htmlAttributes: { 'aria-label': config.actions?.delete?.label },
    };
    // The dialog opens inside `run`, whereas the click is tracked before it, so the event is sent
    // on each call, whatever `press` does with the work.
    void this.press.run(() => this.modals.ask(question));
  }
}

/*
 * Takes the confirmation word from a form with one required field, sends it through
 * `DeletionService`, and acts on the outcome. A confirmed deletion closes the dialog and ends the
 * session. A refusal or a failed request leaves the dialog open with an error in its alert, so the
 * user can correct the word or cancel. An undefined answer means that the session has already
 * ended, and nothing more happens.
 */
import { Component, computed, inject, input, viewChild } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { refusalSegment } from '@core/analytics/failure-fields';
import { DELETE_USER_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { isOffered } from '@core/format/values';
import { SessionEndService } from '@core/session/session-end.service';
import { LoadingService } from '@core/ui/loading.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { requiredField } from '@shared/forms/configured-field';
import { OnePress } from '@shared/forms/one-press';
import { KeldaSrcsetDirective } from '@shared/srcset/srcset.directive';
import { type Deletion, DeletionService, type DeletionTemplate } from './deletion.service';

/** Dialog that asks for a confirmation word. If it is right, the user is deleted and signed out. */
@Component({
  selector: 'kelda-delete-confirmation',
  imports: [AlertComponent, IonButton, KeldaSrcsetDirective, ReactiveFormsModule, TranslatePipe],
  templateUrl: './delete-confirmation.component.html',
  styleUrl: './delete-confirmation.component.scss',
})
export class DeleteConfirmationComponent {
  private readonly deletion = inject(DeletionService);
  private readonly loading = inject(LoadingService);
  private readonly modals = inject(ModalController);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly alert = viewChild.required(AlertComponent);

  readonly config = input.required<DeletionTemplate>();

  protected readonly field = computed(() => requiredField(this.config().forms?.confirmation, 'Confirmación'));
  protected readonly finish = computed(() => this.config().actions?.finish);
  protected readonly isOffered = isOffered;
  /**
   * `nonNullable` makes the value a plain string, so `delete` can pass it on without a null check.
   */
  protected readonly deleteAccountForm = new FormGroup({
    confirmationKey: new FormControl('', { nonNullable: true, validators: Validators.required }),
  });
  protected readonly press = new OnePress();

  protected closeModal(): void {
    this.tracking.segmentTrack('Delete Cancel Clicked', DELETE_USER_JOURNEY);
    void this.modals.dismiss();
  }

  /**
   * Removes the error about the previous word as soon as the user edits it.
   */
  protected onInputChange(): void {
    this.alert().hideAlert();
  }

  protected deleteUserAccount(): void {
    // An empty word stops here, without a request or an analytics event.
    if (this.deleteAccountForm.valid) void this.press.run(() => this.delete());
  }

  private async delete(): Promise<void> {
    const { confirmationKey } = this.deleteAccountForm.getRawValue();
    this.tracking.segmentTrack('Delete Confirmation Submitted', DELETE_USER_JOURNEY);
    try {
      const answer = await this.loading.during('delete-confirmation-1', () => this.deletion.delete(confirmationKey));
      // The result must be exactly true. An answer such as `{}` or `{ result: null }` goes to
      // `refuse`, so an unclear outcome never signs the user out.
      if (answer?.result === true) await this.leave();
      else if (answer) this.refuse(answer);
    } catch (failure) {
      this.tracking.segmentTrack('Delete User Failed', { ...DELETE_USER_JOURNEY, ...refusalSegment(failure) });
      this.show(failureText(failure));
    }
  }

  private refuse({ keywordValid, message }: Deletion): void {
    // `||` also replaces an empty message with the general failure text.
    this.show(message?.value || failureText(undefined));
    // Only an explicit false counts as a wrong word. With `{ result: false }` alone, the user sees
    // the error, but this event isn't sent.
    if (keywordValid !== false) return;
    const fields = { error_message: 'Invalid keyword entered', error_type: 'Error' };
    this.tracking.segmentTrack('Delete User Code Failed', { ...DELETE_USER_JOURNEY, ...fields });
  }

  /** Closes the dialog, if it is still open, and ends the session. */
  private async leave(): Promise<void> {
    // The user is already deleted here. Without the `catch`, a failed dismissal would skip the
    // logout and be reported by `delete` as a failed deletion.
    await this.modals.dismiss().catch(() => undefined);
    await this.sessionEnd.logout({ userDeleted: true });
  }

  private show(text: string): void {
    this.alert().show('error', this.translate.instant(text), { closeButton: false });
  }
}

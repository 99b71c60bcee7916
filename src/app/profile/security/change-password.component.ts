/*
 * Takes the old and the new password, sends them to the back end and makes the user sign in again
 * after a success. A valid form passes from onSavePassword through the press guard to save, so one
 * change runs at a time. The attempt ends in one of three ways: silently if there is no result,
 * with an error in the page frame if it fails, or with an alert whose button clears the session.
 * Leaving the page empties both fields.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, type ValidatorFn, Validators } from '@angular/forms';
import type { ViewWillLeave } from '@ionic/angular/common';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { isRefusal } from '@core/api/verdict';
import { passwordRule, passwordValidator } from '@core/format/validators';
import { SessionEndService } from '@core/session/session-end.service';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { FooterComponent } from '@shared/footer/footer.component';
import { OnePress } from '@shared/forms/one-press';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { PasswordComponent } from '@shared/password/password.component';
import { SessionSecurityService } from './session-security.service';

const journey = { journey: 'user profile' };
/**
 * With nonNullable, a reset returns the field to '' instead of null, so the values are strings at
 * all times.
 */
const field = (...validators: ValidatorFn[]) => new FormControl('', { nonNullable: true, validators });

/** Page that changes the password. The user then signs in again with the new one. */
@Component({
  selector: 'kelda-change-password',
  imports: [FooterComponent, IonButton, PageFrameComponent, PasswordComponent],
  templateUrl: './change-password.component.html',
  styleUrl: './change-password.component.scss',
})
export class ChangePasswordComponent implements ViewWillLeave {
  private readonly alerts = inject(AlertsService);
  private readonly loading = inject(LoadingService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly sessions = inject(SessionSecurityService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);

  protected readonly form = new FormGroup({
    oldPassword: field(Validators.required),
    newPassword: field(Validators.required, passwordValidator),
  });
  /**
   * The validity of a form is not a signal. Reading this one inside a computed makes it run again
   * after each form event. Without it, isValid would keep its first result, which is false because
   * both fields start empty.
   */
  private readonly change = toSignal(this.form.events);
  protected readonly passwordRule = passwordRule;
  protected readonly press = new OnePress();
  protected readonly isValid = computed(() => {
    this.change();
    return this.form.valid;
  });
  /**
   * Tells whether to point out the password rule. An empty field is invalid too, because it is
   * required, but it gives false here, so the user sees no complaint before typing.
   */
  protected readonly breaksRule = computed(() => {
    this.change();
    const { invalid, value } = this.form.controls.newPassword;
    return invalid && value !== '';
  });

  ionViewWillLeave(): void {
    // Ionic can keep a page alive after the user leaves it, so the typed passwords would otherwise
    // still be there on return.
    this.form.reset();
    this.frame().hideAlert();
  }

  protected onSavePassword(): void {
    // An invalid form ends here, without tracking or a request.
    if (this.form.valid) void this.press.run(() => this.save());
  }

  private async save(): Promise<void> {
    // The values are read before the first wait, so typing during the request does not change what
    // is sent.
    const { oldPassword, newPassword } = this.form.getRawValue();
    this.tracking.segmentTrack('Password Change Clicked', journey);
    // Remove the error of an earlier attempt, so that it does not stand beside the new one while
    // the request runs.
    this.frame().hideAlert();
    try {
      const change = () => this.sessions.changePassword(oldPassword, newPassword);
      // An empty result is neither a success nor a failure, for example when the answer is dropped
      // at the end of the session. The page then stays silent.
      if (!(await this.loading.during('change-password-1', change))) return;
    } catch (failure) {
      // Ask the user to check the passwords only if the back end has refused them. If its answer is missing, the
      // password may have been changed.
      const text = isRefusal(failure) ? 'CHANGE_PASSWORD.ERROR_MESSAGE' : 'ERROR_MESSAGES.DEFAULT_ERROR_MSG';
      // The return keeps a failed change from reaching the success event and the alert below.
      return this.frame().show('error', this.translate.instant(text));
    }
    this.tracking.segmentTrack('Password New Updated', journey);
    // The session is cleared when the user presses OK, not before, so the alert can be read first.
    await this.alerts.presentCustomAlert(
      'Tu contraseña ha sido cambiada',
      'Ingresa de nuevo con la nueva contraseña.',
      [{ text: 'OK', handler: () => void this.sessionEnd.clearSession() }],
    );
  }
}

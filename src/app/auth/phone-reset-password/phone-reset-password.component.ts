import { Component, computed, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import type { ViewDidEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { map } from 'rxjs';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { passwordValidator } from '@core/format/validators';
import { RouteNames, SignInPages } from '@core/names/routes';
import { OtpLockService } from '@core/session/otp-lock.service';
import { isInPasswordFlow, passwordPage } from '@core/session/password-flow';
import { idToken } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { loginHandOver, resetPhonePasswordHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageData } from '@core/ui/page-entry';
import { PageService } from '@core/ui/page.service';
import { TypedAsDirective } from '@shared/forms/typed-as.directive';
import { PasswordComponent } from '@shared/password/password.component';
import { AuthPageComponent } from '../auth-page/auth-page.component';
import { ForgottenPasswordService } from '../forgotten-password.service';

const profile = { journey: 'user profile' };

/**
 * Page for setting a new password after the old one was forgotten. The user also types the one-time code that was sent
 * to their phone.
 */
@Component({
  selector: 'kelda-phone-reset-password',
  imports: [AuthPageComponent, PasswordComponent, ReactiveFormsModule, TranslatePipe, TypedAsDirective],
  templateUrl: './phone-reset-password.component.html',
  styleUrl: './phone-reset-password.component.scss',
})
export class PhoneResetPasswordComponent implements ViewDidEnter, ViewWillLeave {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(IdentityApiService);
  private readonly forgottenPassword = inject(ForgottenPasswordService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly otpLock = inject(OtpLockService);
  private readonly page = inject(PageService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(AuthPageComponent);

  protected readonly parent = passwordPage();
  /**
   * Tells whether the user was signed in when this page opened, and whether they came from the page that asks for their
   * password. Both are kept here, because a sign-in in another browser tab may change them.
   */
  private readonly opener = { isPasswordPage: isInPasswordFlow(), isSignedIn: Boolean(idToken.get()) };
  private readonly pageData = pageData(resetPhonePasswordHandOver);
  protected readonly phone = computed(() => this.pageData().phone);
  protected readonly validateCodeForm = new FormGroup({
    codeInput: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validators.minLength(6), Validators.maxLength(6)],
    }),
    passwordInput: new FormControl('', { nonNullable: true, validators: [Validators.required, passwordValidator] }),
  });
  /** Removes the blanks that a copied code may contain. Letters stay, because codes may have them. */
  protected readonly withoutBlanks = (text: string) => text.replace(/\s/g, '');
  protected readonly isValid = toSignal(this.validateCodeForm.statusChanges.pipe(map((status) => status === 'VALID')));

  ionViewDidEnter(): void {
    const { errorMessage } = this.navigator.received(resetPhonePasswordHandOver) ?? {};
    if (errorMessage) this.frame().showAlert('error', errorMessage);
  }

  ionViewWillLeave(): void {
    this.validateCodeForm.reset();
  }

  protected async requestResetPasswordCode(): Promise<void> {
    if (this.loading.isLoading()) return;
    const phone = this.phone();
    if (this.otpLock.isLocked(phone)) return this.otpLock.showResendOTPErrorModal();
    this.otpLock.setIntervalForOTP(phone);
    this.tracking.segmentTrack('Password Resend Requested', profile);
    const isSent = await this.send('reset-phone-password-1', 'FORGOT_PHONE_PASSWORD.RESEND_CODE_API_ERROR', () =>
      this.api.forgotPassword(this.forgottenPassword.userNameOf(phone)),
    );
    if (isSent) this.frame().showAlert('success', `Te hemos enviado un mensaje a ${phone}.`);
  }

  protected async callResetPassword(): Promise<void> {
    if (this.validateCodeForm.invalid || this.loading.isLoading()) return;
    const { codeInput: confirmationCode, passwordInput: newPassword } = this.validateCodeForm.getRawValue();
    const username = this.forgottenPassword.userNameOf(this.phone());
    const isDone = await this.send('reset-phone-password-2', 'FORGOT_PHONE_PASSWORD.RESET_CODE_API_ERROR', () =>
      this.api.resetPassword({ username, confirmationCode, newPassword }),
    );
    if (!isDone) return;
    this.tracking.segmentTrack('Password New Updated', profile);
    // If the user came from the page that asks for their password, return there, so that they can type the new one.
    if (this.opener.isPasswordPage) return this.page.navigateBack();
    const successMessage = this.translate.instant('FORGOT_PHONE_PASSWORD.RESET_CODE_API_SUCCESS');
    if (!this.opener.isSignedIn) {
      await this.navigator.forward(SignInPages.userName, loginHandOver.of({ successMessage }));
      return;
    }
    await this.navigator.backTo(`/${RouteNames.seguridad}`);
    await this.alerts.presentCustomAlert(successMessage, '', [{ text: 'OK' }]);
  }

  /** Sends a request and shows its error. Returns true if it succeeded. The form is emptied in any case. */
  private async send(
    tag: string,
    refusal: string,
    request: () => ReturnType<IdentityApiService['resetPassword']>,
  ): Promise<boolean> {
    this.frame().hideAlert();
    try {
      return requireNotRefused(await this.loading.during(tag, request)) !== undefined;
    } catch {
      this.frame().showAlert('error', refusal);
      return false;
    } finally {
      this.validateCodeForm.reset();
    }
  }
}

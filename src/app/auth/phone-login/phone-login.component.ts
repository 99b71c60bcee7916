/*
 * Takes a phone number, checks its length by the rules of the chosen country and has a one-time
 * code sent to it. The number without its zero serves for the lock, the tracking, the request and
 * the page that asks for the code. The lock is looked up before a request and set only after a
 * successful one, so a failed attempt can be repeated at once. Entering and leaving are a pair:
 * the Android back button is blocked and released, and the stored number is read and then removed.
 */
import { Component, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule, type ValidatorFn } from '@angular/forms';
import { CountryService } from '@core/accounts/country.service';
import { withoutZero } from '@core/accounts/phone-numbers';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { statusOf } from '@core/format/values';
import { CountryChoices, type CountryCode, DiallingCode, countryRules } from '@core/names/countries';
import { RouteNames, SignInPages } from '@core/names/routes';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { OtpLockService } from '@core/session/otp-lock.service';
import { isInPasswordFlow } from '@core/session/password-flow';
import { SessionEndService } from '@core/session/session-end.service';
import { SignInRecordService } from '@core/session/sign-in-record.service';
import { SETTINGS } from '@core/settings';
import { userPhone } from '@core/storage/stored-keys';
import { BackButtonService } from '@core/ui/back-button.service';
import { codePageHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { KeldaOnlyNumberDirective } from '@shared/forms/only-number.directive';
import { AuthPageComponent } from '../auth-page/auth-page.component';

const journey = 'login';

/** Page that sends a one-time code to a phone number, so that the owner of the line can sign in. */
@Component({
  selector: 'kelda-phone-login',
  imports: [AuthPageComponent, KeldaOnlyNumberDirective, ReactiveFormsModule, TranslatePipe],
  templateUrl: './phone-login.component.html',
  styleUrl: './phone-login.component.scss',
})
export class PhoneLoginComponent implements ViewWillEnter, ViewWillLeave {
  private readonly api = inject(IdentityApiService);
  private readonly backButton = inject(BackButtonService);
  private readonly countryService = inject(CountryService);
  private readonly signInWay = inject(SignInWayService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly otpLock = inject(OtpLockService);
  private readonly record = inject(SignInRecordService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly tracking = inject(TrackingService);
  private readonly frame = viewChild.required(AuthPageComponent);

  protected readonly parent = SignInPages.methods;
  protected readonly countries = CountryChoices;
  protected readonly country = signal<CountryCode>(inject(SETTINGS).countryCode);
  /**
   * Must stay below country, because a FormControl runs its validator while it is being created,
   * and this validator reads that signal.
   */
  protected readonly phoneNumber = new FormControl('', { nonNullable: true, validators: this.phoneValidator() });
  /**
   * Undefined until the first change of status. doOTPLogin therefore asks the control itself.
   */
  protected readonly isValid = toSignal(this.phoneNumber.statusChanges.pipe(map((status) => status === 'VALID')));
  /**
   * True if the phone number is too long. The field doesn't shorten it, because the one-time code would then go to
   * another line.
   */
  protected readonly isTooLong = toSignal(
    this.phoneNumber.events.pipe(map(({ source }) => 'tooLong' in (source.errors ?? {}))),
  );

  ionViewWillEnter(): void {
    this.record.setAuthenticationProvider('otp', 'norvoId', 'newSession');
    // Lasts beyond this method and is ended in ionViewWillLeave. Without that, the block would
    // reach into the following pages.
    this.backButton.preventBackNavigationAndroid();
    // End the session of a user who signed in without a password, because they sign in again on this page.
    if (isInPasswordFlow()) void this.sessionEnd.clearSessionForSetPasswordFlow();
    // Leaving the page removes this number, so it fills the field for one visit only, unless it is
    // stored again.
    const known = userPhone.get();
    if (known) this.phoneNumber.setValue(this.countryService.getClippedAccountNum(known));
  }

  ionViewWillLeave(): void {
    this.backButton.unsubscribeAndroidBackPrevent();
    this.phoneNumber.reset();
    userPhone.remove();
    this.frame().hideAlert();
  }

  protected changeCountryDropdown(country: string): void {
    // Set the country before the reset: the reset runs the validator, which reads the country.
    // Changing the signal alone wouldn't check the field again.
    this.country.set(country as CountryCode);
    this.phoneNumber.reset();
  }

  protected async doOTPLogin(): Promise<void> {
    if (!this.phoneNumber.valid || this.loading.isLoading()) return;
    // One form of the number for everything below, so that the lock is looked up under the same
    // text under which it is set.
    const phoneNumber = withoutZero(this.phoneNumber.value, this.country());
    // A locked number gets the dialog and no request, and an alert that is already showing stays.
    if (this.otpLock.isLocked(phoneNumber)) return this.otpLock.showResendOTPErrorModal();
    this.frame().hideAlert();
    this.signInWay.setMethod('otp');
    const user = { msisdn_anon_user: phoneNumber };
    this.tracking.segmentTrack('Login ID Submitted', { ...user, journey });

    // Follows the country chosen on the page, not the one from the settings. The request joins
    // code and number as text, so 12 and 345 give 12345, while the next page receives them
    // separately.
    const countryCode = DiallingCode[this.country()];
    try {
      const sending = () => this.api.sendOTP({ phone: countryCode + phoneNumber, country: this.country() });
      // An empty answer stops here, before the lock is set and the page changes.
      if (!requireNotRefused(await this.loading.during('phone-login-1', sending))) return;
    } catch (failure) {
      // The field keeps its number, so the user can correct it or try again.
      return this.displayErroInfo(failure);
    }
    this.tracking.segmentTrack('Login ID Response', { ...user, server_response: 'Yes', journey });
    this.otpLock.setIntervalForOTP(phoneNumber);
    await this.navigator.forward(
      `${SignInPages.phone}/${RouteNames.phoneVerification}`,
      codePageHandOver.of({ mode: 'signIn', phoneNumber, countryCode }),
    );
  }

  protected onLoginWithEmail(): void {
    // Entering the page recorded "otp". The user now turns to another way of signing in, so the
    // record is updated before the page changes.
    this.record.setAuthenticationProvider(undefined, 'norvoId');
    void this.navigator.forward(SignInPages.userName);
  }

  private displayErroInfo(failure: unknown): void {
    const error_message = 'Send OTP API no proper response';
    // error_message stands after the spread, so this text wins over a field of the same name from
    // the failure.
    this.tracking.segmentTrack('Login Failed', { ...getErrorSegmentObject(failure), error_message, journey });
    const text = isClockWrong(failure)
      ? 'No pudimos enviarte el código para ingresar. Por favor verifica el número ingresado y la fecha y hora de tu celular.'
      : 'MOBILE_VERIFICATION.PHONE_LOGIN_ERROR';
    this.frame().showAlert('error', text);
  }

  /**
   * The returned function reads the country at each check, so one validator serves every choice in
   * the list.
   */
  private phoneValidator(): ValidatorFn {
    return ({ value }) => {
      const country = this.country();
      const { phoneLength, writesZeroBeforePhone } = countryRules[country];
      const [min, max] = phoneLength;
      const { length } = withoutZero(value, country);
      // Where a zero is written before the number, only the minimum length passes. With lengths of
      // 8 and 9, a number of 9 digits is then too long, but in other countries it is valid. The
      // length is counted without the zero.
      if (length > (writesZeroBeforePhone ? min : max)) return { tooLong: true };
      return length < min ? { tooShort: true } : null;
    };
  }
}

/**
 * Tells whether a request was refused because the clock of the device is wrong. A signature
 * carries the time of signing, so a clock that is slow or fast makes it look expired or not yet
 * current.
 */
function isClockWrong(failure: unknown): boolean {
  const status = statusOf((failure as { error?: unknown } | undefined)?.error);
  const isSignature = status?.code === 'INVALID_SIGNATURE';
  // The code alone isn't enough, since a signature can be invalid for other reasons. "Signature
  // expired: ..." counts, in upper or lower case, but "Signature mismatch" doesn't. Missing
  // details count as no match.
  return isSignature && /^signature (expired|not yet current)/i.test(status.errorDetails ?? '');
}

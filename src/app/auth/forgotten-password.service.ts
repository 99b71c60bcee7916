/*
 * Chooses the way to a new password by the kind of user name. forgotPassword validates what was
 * typed in a form and passes the normalized value to openReset, which can also be called directly
 * with a name that is already known. An e-mail address leads straight to the next page. For a
 * phone number the code is requested first, and the page opens even if that request fails, with
 * the error handed over.
 */
import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { isPhone } from '@core/accounts/phone-numbers';
import { requireNotRefused } from '@core/api/verdict';
import { TokensService } from '@core/session/tokens.service';
import { TranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { RouteNames } from '@core/names/routes';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { OtpLockService } from '@core/session/otp-lock.service';
import { AlertsService } from '@core/ui/alerts.service';
import { resetPasswordHandOver, resetPhonePasswordHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import type { UserName } from './user-name/user-name';
import { userNameNeeded } from './user-name/user-name-rules';

/**
 * Starts the replacement of a forgotten password. Users with an e-mail address request a mail on the next page. Users
 * with a phone number are sent a one-time code at once.
 */
@Injectable({ providedIn: 'root' })
export class ForgottenPasswordService {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(IdentityApiService);
  private readonly country = inject(CountryService);
  private readonly signInWay = inject(SignInWayService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly otpLock = inject(OtpLockService);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  async forgotPassword(userName: UserName): Promise<void> {
    // An unusable name stops here with a popup, before anything is tracked, stored or requested.
    // openReset itself doesn't validate.
    if (!userName.validate()) {
      await this.alerts.presentCustomAlert(userNameNeeded, '', [{ text: 'Ok' }]);
      return;
    }
    this.tracking.segmentTrack('Password Forgot Clicked', { journey: 'user profile' });
    await this.openReset(userName.normalized);
  }

  /** Opens the page that replaces the password. `userName` is an e-mail address or a national phone number. */
  async openReset(userName: string): Promise<void> {
    // Stored before the two ways part, so that the name is recorded for phone numbers and e-mail
    // addresses alike.
    this.signInWay.setUserName(userName);
    if (isPhone(userName)) await this.requestResetPasswordCode(userName);
    else await this.navigator.forward(`/${RouteNames.resetPassword}`, resetPasswordHandOver.of({ userName }));
  }

  /** Returns the user name that the identity back end has for a phone number. */
  userNameOf(phone: string): string {
    // The country code is added only if both conditions hold: the country uses Auth0 and
    // isHEUserLoggedIn is false. In any other case the number is returned unchanged.
    const hasPrefix = this.tokens.validateAuth0UnaraCountries() && !this.tokens.isHEUserLoggedIn();
    return hasPrefix ? this.country.prependCountryCode(phone) : phone;
  }

  private async requestResetPasswordCode(phone: string): Promise<void> {
    let errorMessage: string | undefined;
    try {
      // The prefixed name is used for this request only. The lock and the hand-over below keep the
      // number as it was passed in.
      const answer = await this.loading.during('login-3', () => this.api.forgotPassword(this.userNameOf(phone)));
      // Returning from here also skips the navigation after the try block, so a falsy answer opens
      // no page.
      if (!requireNotRefused(answer)) return;
      // Reached only after an accepted request, so a failed one doesn't start the interval.
      this.otpLock.setIntervalForOTP(phone);
    } catch {
      errorMessage = this.translate.instant('FORGOT_PHONE_PASSWORD.RESEND_CODE_API_ERROR');
    }
    // Runs after success and after an exception. errorMessage is undefined in the first case.
    await this.navigator.forward(
      `/${RouteNames.resetPhonePassword}`,
      resetPhonePasswordHandOver.of({ phone, errorMessage }),
    );
  }
}

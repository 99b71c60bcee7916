import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { getJourneyForSegmentTrack } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { RouteNames } from '@core/names/routes';
import { DataService } from '@core/session/data.service';
import { OtpLockService } from '@core/session/otp-lock.service';
import { AlertsService } from '@core/ui/alerts.service';
import { resetPhonePasswordHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import type { UserName } from './user-name/user-name';
import { userNameNeeded } from './user-name/user-name-rules';

/** The way to a new password: an e-mail user asks for it on the next page, a phone user is sent a code at once. */
@Injectable({ providedIn: 'root' })
export class ForgottenPasswordService {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(IdentityApiService);
  private readonly dataService = inject(DataService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly otpLock = inject(OtpLockService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  async forgotPassword(userName: UserName): Promise<void> {
    if (!userName.check()) {
      await this.alerts.presentCustomAlert(userNameNeeded, '', [{ text: 'Ok' }]);
      return;
    }
    this.tracking.segmentTrack('Password Forgot Clicked', [getJourneyForSegmentTrack('user profile')]);
    this.dataService.typedUserName.set(userName.sent);
    this.dataService.resetPasswordEmail.set(userName.sent);
    if (userName.isPhone) await this.requestResetPasswordCode(userName.sent);
    else await this.navigator.forward(`/${RouteNames.resetPassword}`);
  }

  private async requestResetPasswordCode(phone: string): Promise<void> {
    let errorMessage: string | undefined;
    try {
      const answer = await this.loading.during('login-3', () => this.api.forgotPassword(phone));
      if (!answer) return;
      this.otpLock.setIntervalForOTP(phone);
    } catch {
      errorMessage = this.translate.instant('FORGOT_PHONE_PASSWORD.RESEND_CODE_API_ERROR');
    }
    await this.navigator.forward(`/${RouteNames.resetPhonePassword}`, resetPhonePasswordHandOver.of({ errorMessage }));
  }
}

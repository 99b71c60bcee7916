import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { OtpLockService } from '@core/session/otp-lock.service';
import { getAnonUserFieldName } from '@core/session/user-detail';
import { SETTINGS } from '@core/settings';
import { CodeQuestionService, sixDigitCode } from '@shared/verify-code/code-question.service';

/** Asks a new user for the one-time code that confirms their phone number. */
@Injectable({ providedIn: 'root' })
export class PhoneConfirmationService {
  private readonly api = inject(IdentityApiService);
  private readonly codes = inject(CodeQuestionService);
  private readonly country = inject(SETTINGS).countryCode.toLowerCase();
  private readonly device = inject(DeviceIdentityService);
  private readonly otpLock = inject(OtpLockService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  /** Asks for the one-time code. Returns true if the user has confirmed the phone number. */
  async ask(phone: string): Promise<boolean> {
    this.otpLock.setIntervalForOTP(phone);
    const title = this.translate.instant('VERIFY_CODE.TITLE1', { msisdn: phone });
    const confirmed = await this.codes.ask({
      template: sixDigitCode(title, 'VERIFY_CODE.SUBTITLE'),
      submit: (code) => this.confirm(phone, code),
      resend: () => this.sendAgain(phone),
      refusal: () => 'VERIFY_CODE.ERRORTEXT',
      emptiesRefused: true,
    });
    this.otpLock.setIntervalForOTP('');
    return confirmed !== undefined;
  }

  private async confirm(username: string, confirmationCode: string): Promise<void> {
    const registration = { journey: 'registration' };
    const user = { [getAnonUserFieldName(username)]: username };
    this.tracking.segmentTrack('Registration User Validation Attempted', { ...user, ...registration });
    const deviceId = this.device.getDeviceId();
    try {
      requireNotRefused(await this.api.confirmSignUp({ username, confirmationCode, country: this.country, deviceId }));
    } catch (failure) {
      const fields = { error_id: '', error_type: 'error', error_message: '' };
      this.tracking.segmentTrack('OTP Validation Failed', { ...fields, journey: 'account linking' });
      throw failure;
    }
  }

  /**
   * Asks the back end to send the user a new code, and returns true. Returns false if the last code was sent so
   * recently that the number is locked.
   */
  private async sendAgain(username: string): Promise<boolean> {
    if (this.otpLock.isLocked(username)) {
      void this.otpLock.showResendOTPErrorModal();
      return false;
    }
    requireNotRefused(await this.api.resendConfirmationCode({ username, country: this.country }));
    this.otpLock.setIntervalForOTP(username);
    return true;
  }
}

import type { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { statusOf } from '@core/format/values';
import { SignInPages } from '@core/names/routes';
import type { IdentityResponse, IdentityStatus, SessionTokens } from '@core/records/identity';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { LineSessionService } from '@core/session/line-session.service';
import { OtpLockService } from '@core/session/otp-lock.service';
import { SignInRecordService } from '@core/session/sign-in-record.service';
import { SETTINGS } from '@core/settings';
import { AlertsService } from '@core/ui/alerts.service';
import type { CodePurpose } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { type CodeMode, CodeRefused, NOT_SENT, resendTexts, defaultTexts } from './code-mode';

const journey = 'login';
const SIGN_IN_BY_MAIL = 'Ingrese con correo para gestionar tu línea.';

/** Provides texts and requests for the page on which users type a one-time code to sign in without a password. */
@Injectable({ providedIn: 'root' })
export class SignInCodeService {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(IdentityApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly signInWay = inject(SignInWayService);
  private readonly lineSession = inject(LineSessionService);
  private readonly navigator = inject(NavigatorService);
  private readonly otpLock = inject(OtpLockService);
  private readonly record = inject(SignInRecordService);
  private readonly tracking = inject(TrackingService);

  modeFor({ phoneNumber, countryCode }: Extract<CodePurpose, { mode: 'signIn' }>): CodeMode {
    const phone = countryCode + phoneNumber;
    return {
      ...defaultTexts,
      pageTitle: 'phoneLoginVerification',
      sentTo: `SMS enviado a ${countryCode} ${phoneNumber}`,
      resend: { ...resendTexts, number: phoneNumber, send: () => this.sendAgain(phone, phoneNumber) },
      verify: (code) => this.verify(phone, phoneNumber, code),
    };
  }

  private async verify(phone: string, phoneNumber: string, code: string): Promise<void> {
    this.signInWay.setMethod('otp');
    this.tracking.segmentTrack('Login Attempted', { journey });
    let answer: IdentityResponse<SessionTokens> | undefined;
    try {
      answer = await this.api.validateOTP({ phone, country: this.country, code });
      if (!answer) return;
      await this.lineSession.store(requireNotRefused(answer)?.body ?? {}, 'OTP', phoneNumber);
    } catch (failure) {
      const status = statusOf(answer) ?? statusOf((failure as HttpErrorResponse).error);
      if (status?.code === 'HE-OTP-LOGIN:ERR1') return this.leadToMail(status);
      this.trackFailure(failure);
      throw new CodeRefused(undefined, answer !== undefined);
    }
    this.otpLock.setIntervalForOTP('');
    await this.lineSession.openDashboard(phoneNumber);
  }

  /** Opens the sign-in with a password, because the owner of the line has an account with one. */
  private async leadToMail({ errorDetails }: IdentityStatus): Promise<void> {
    const event = { error_event: 'secureloginrequired' };
    this.tracking.segmentTrack('Login Failed', { ...event, event_type: 'error', event_message: errorDetails, journey });
    this.tracking.segmentTrack('Message Displayed', { ...event, event_type: 'info', event_message: SIGN_IN_BY_MAIL });
    const open = () => {
      this.signInWay.setMethod('');
      this.record.setAuthenticationProvider(undefined, 'norvoId');
      void this.navigator.forward(SignInPages.userName);
    };
    await this.alerts.presentCustomAlert('', SIGN_IN_BY_MAIL, [{ text: 'Ok', handler: open }]);
  }

  private async sendAgain(phone: string, phoneNumber: string): Promise<void> {
    this.signInWay.setMethod('otp');
    const user = { msisdn_anon_user: phoneNumber };
    this.tracking.segmentTrack('Login ID Submitted', { ...user, journey });
    this.tracking.segmentTrack('OTP Resend Request', { journey, otp_channel: 'SMS' });
    try {
      requireNotRefused(await this.api.sendOTP(this.otpLock.prepareSendOTPObj(phone)));
    } catch (failure) {
      this.trackFailure(failure, 'Send OTP API no proper response');
      throw new CodeRefused(NOT_SENT);
    }
    this.tracking.segmentTrack('Login ID Response', { ...user, server_response: 'Yes', journey });
  }

  // Keep the no-break spaces in this text for analytics, because the operator searches the analytics events for exactly
  // this text.
  private trackFailure(failure: unknown, message = 'Validate OTP\u00a0API\u00a0no\u00a0proper\u00a0response'): void {
    this.tracking.segmentTrack('Login Failed', { ...getErrorSegmentObject(failure), error_message: message, journey });
  }
}

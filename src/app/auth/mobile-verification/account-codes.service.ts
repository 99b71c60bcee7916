import { Injectable, inject } from '@angular/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { DiallingCode } from '@core/names/countries';
import { AuthUserService } from '@core/session/auth-user.service';
import { DataService } from '@core/state/data.service';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { NewPasswordService } from '@core/session/new-password.service';
import { SETTINGS } from '@core/settings';
import { rememberCheck } from '@core/storage/stored-keys';
import type { CodePurpose } from '@core/ui/hand-overs';
import { type CodeMode, CodeRefused, NOT_SENT, resendTexts, defaultTexts } from './code-mode';

type Purpose<Mode extends CodePurpose['mode']> = Extract<CodePurpose, { mode: Mode }>;

const login = { journey: 'login' };
const SIGN_IN_FAILED = 'AUTH.VALIDATE_CODE';

/**
 * Provides texts and requests for the page on which users type a one-time code to confirm a new password, a sign-in
 * with a password, or a new account.
 */
@Injectable({ providedIn: 'root' })
export class AccountCodesService {
  private readonly api = inject(IdentityApiService);
  private readonly authUser = inject(AuthUserService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly dataService = inject(DataService);
  private readonly signInWay = inject(SignInWayService);
  private readonly device = inject(DeviceIdentityService);
  private readonly newPassword = inject(NewPasswordService);
  private readonly tracking = inject(TrackingService);

  setPasswordMode({ request, phoneNumber }: Purpose<'setPassword'>): CodeMode {
    const line = `${DiallingCode[this.country]} ${phoneNumber}`;
    return {
      ...defaultTexts,
      pageTitle: 'phoneLoginVerification',
      sentTo: request.email ? `Correo enviado a ${request.email}` : `SMS enviado a ${line}`,
      resend: {
        ...resendTexts,
        number: phoneNumber,
        send: async () => {
          if (!(await this.newPassword.needsCode(request).catch(() => false))) throw new CodeRefused(NOT_SENT);
        },
      },
      verify: async (code) => {
        this.signInWay.setMethod('phone');
        this.tracking.segmentTrack('Login Attempted', login);
        await this.newPassword.set(request, 'setpassword', code).catch(() => {
          throw new CodeRefused();
        });
      },
    };
  }

  secondStepMode({ username, password, MFACode, flow }: Purpose<'secondStep'>): CodeMode {
    const isByMail = MFACode === 'LOGIN:ERR5' && username.includes('@');
    return {
      ...defaultTexts,
      pageTitle: 'phoneLoginVerification',
      sentTo: MFACode === 'LOGIN:ERR7' ? undefined : `${isByMail ? 'Correo' : 'SMS'} enviado a ${username}`,
      verify: async (code) => {
        this.tracking.segmentTrack('OTP Validation Attempted', login);
        const device = rememberCheck.get() === 'false' ? {} : { deviceId: this.device.getDeviceId() };
        const credentials = { username, password, country: this.country.toLowerCase(), code, ...device };
        const end = await this.authUser.doUserLogin(credentials, 'EL', flow, MFACode);
        if (end === 'failed') throw new CodeRefused(SIGN_IN_FAILED);
      },
    };
  }

  confirmSignUpMode({ username, password, flow }: Purpose<'confirmSignUp'>): CodeMode {
    const country = this.country.toLowerCase();
    const deviceId = this.device.getDeviceId();
    // True once the back end has accepted the one-time code. A code works only once, so another attempt then repeats
    // only the sign-in.
    let isConfirmed = false;
    return {
      ...defaultTexts,
      pageTitle: 'addServicesVerification',
      sentTo: `SMS enviado a ${username}`,
      resend: {
        ...resendTexts,
        number: username,
        send: async () => {
          this.tracking.segmentTrack('OTP Resend Request', { ...login, otp_channel: 'SMS' });
          const sending = this.api.resendConfirmationCode({ username, country: this.country });
          await sending.then(requireNotRefused).catch(() => {
            throw new CodeRefused();
          });
        },
      },
      verify: async (confirmationCode) => {
        isConfirmed ||= await this.confirm({ username, confirmationCode, country, deviceId });
        const end = await this.authUser.doUserLogin({ username, password, country, deviceId }, 'EL', flow);
        if (end === 'failed') throw new CodeRefused(SIGN_IN_FAILED);
      },
    };
  }

  private async confirm(body: Parameters<IdentityApiService['confirmSignUp']>[0]): Promise<true> {
    const track = (event: string, user = this.dataService.userDetails()?.email ?? '') =>
      this.tracking.segmentTrack(`Registration User Validation ${event}`, { msisdn_anon_user: user });
    track('Attempted', body.username);
    try {
      requireNotRefused(await this.api.confirmSignUp(body));
    } catch {
      track('Failed');
      throw new CodeRefused(undefined, true);
    }
    track('Completed');
    return true;
  }
}

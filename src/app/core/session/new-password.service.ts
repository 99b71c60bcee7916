import { Injectable, inject } from '@angular/core';
import { IdentityApiService } from '../api/identity-api.service';
import { statusOf } from '../format/values';
import { RefusedInAnswer, UnusableAnswer, requireNotRefused } from '../api/verdict';
import { zendeskToken } from '../storage/stored-keys';
import { AuthUserService } from './auth-user.service';
import type { SignInFlow } from '../state/sign-in-flows';
import { DeviceIdentityService } from '../state/device-identity.service';
import { type SetPasswordRequest, SetPasswordService } from './set-password.service';
import { SignInRecordService } from './sign-in-record.service';

/**
 * Sends the password of a user who signed in without a password. It is either a new one or the one that they already
 * have. The methods reject if the back end refuses a request.
 */
@Injectable({ providedIn: 'root' })
export class NewPasswordService {
  private readonly api = inject(IdentityApiService);
  private readonly authUser = inject(AuthUserService);
  private readonly device = inject(DeviceIdentityService);
  private readonly record = inject(SignInRecordService);
  private readonly setPassword = inject(SetPasswordService);

  /**
   * Sends the password. Returns true if the user must also enter a one-time code that the back end has sent, false if
   * no code is needed, and undefined if the session has ended.
   */
  async needsCode({ password, email }: Pick<SetPasswordRequest, 'password' | 'email'>): Promise<boolean | undefined> {
    const deviceId = this.device.getDeviceId();
    const answer = await this.api.callSetPasswordFlow({ password, email, deviceId });
    if (!answer) return undefined;
    const code = statusOf(answer)?.code;
    if (code === 'SET-PASSWORD-OTP:OTP-SENT') return true;
    if (code === 'SET-PASSWORD-OTP:SKIP-OTP-VALIDATION') return false;
    if (code) throw new RefusedInAnswer(answer);
    requireNotRefused(answer);
    throw new UnusableAnswer('The answer does not say whether a code was sent');
  }

  /**
   * Sets the password, and continues with the new session that the back end opens for it. `flow` decides which page
   * follows, and `errorEvent` names the call in a failure report. Returns false if the session has ended.
   */
  async set(body: object, flow: SignInFlow, code?: string, errorEvent?: string): Promise<boolean> {
    const answer = requireNotRefused(await this.api.callSetPassword(body, code, errorEvent));
    if (!answer) return false;
    zendeskToken.remove();
    await this.setPassword.doAuth0LogoutAfterSetPassword();
    this.setPassword.callUserAPIForSetPasswordFlow();
    this.record.setAuthenticationProvider('phone', 'norvoId');
    if ((await this.authUser.handleLoginSuccess(answer, 'EL', flow)) === 'failed') throw new RefusedInAnswer(answer);
    return true;
  }
}

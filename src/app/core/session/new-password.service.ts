import { Injectable, inject } from '@angular/core';
import { IdentityApiService } from '../api/identity-api.service';
import { statusOf } from '../format/values';
import { RefusedInside, Unusable, accepted } from '../api/verdict';
import { zendeskToken } from '../storage/stored-keys';
import { AuthUserService } from './auth-user.service';
import type { SignInFlow } from '../state/sign-in-flows';
import { DeviceIdentityService } from '../state/device-identity.service';
import { type SetPasswordRequest, SetPasswordService } from './set-password.service';
import { SignInRecordService } from './sign-in-record.service';

/** Gives the user of a session without a password one, or confirms theirs. Every refusal rejects. */
@Injectable({ providedIn: 'root' })
export class NewPasswordService {
  private readonly api = inject(IdentityApiService);
  private readonly authUser = inject(AuthUserService);
  private readonly device = inject(DeviceIdentityService);
  private readonly record = inject(SignInRecordService);
  private readonly setPassword = inject(SetPasswordService);

  /** Whether a code was sent that has to go with the password. Nothing when the session ended. */
  async needsCode({ password, email }: Pick<SetPasswordRequest, 'password' | 'email'>): Promise<boolean | undefined> {
    const deviceId = this.device.getDeviceId();
    const answer = await this.api.callSetPasswordFlow({ password, email, deviceId });
    if (!answer) return undefined;
    const code = statusOf(answer)?.code;
    if (code === 'SET-PASSWORD-OTP:OTP-SENT') return true;
    if (code === 'SET-PASSWORD-OTP:SKIP-OTP-VALIDATION') return false;
    if (code) throw new RefusedInside(answer);
    accepted(answer);
    throw new Unusable('The answer does not say whether a code was sent');
  }

  /** Sets it, and goes on with the session that it opens. `flow` says where to. False when the session ended. */
  async set(body: object, flow: SignInFlow, code?: string): Promise<boolean> {
    const answer = accepted(await this.api.callSetPassword(body, code));
    if (!answer) return false;
    zendeskToken.remove();
    await this.setPassword.doAuth0LogoutAfterSetPassword();
    this.setPassword.callUserAPIForSetPasswordFlow();
    this.record.setAuthenticationProvider('phone', 'norvoId');
    if ((await this.authUser.handleLoginSuccess(answer, 'EL', flow)) === 'failed') throw new RefusedInside(answer);
    return true;
  }
}

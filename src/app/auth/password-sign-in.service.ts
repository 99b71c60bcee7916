import { Injectable, inject } from '@angular/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { AuthUserService, type SignInEnd } from '@core/session/auth-user.service';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { SignInRecordService } from '@core/session/sign-in-record.service';
import { SETTINGS } from '@core/settings';
import type { UserName } from './user-name/user-name';

/** Signs in with the user name and the password that were typed. */
@Injectable({ providedIn: 'root' })
export class PasswordSignInService {
  private readonly authUser = inject(AuthUserService);
  private readonly country = inject(SETTINGS).countryCode.toLowerCase();
  private readonly signInWay = inject(SignInWayService);
  private readonly device = inject(DeviceIdentityService);
  private readonly record = inject(SignInRecordService);
  private readonly tracking = inject(TrackingService);

  /** Signs in. With `remembersDevice` the back end recognises this device at the next sign-in. */
  signIn(userName: UserName, password: string, remembersDevice = true): Promise<SignInEnd> {
    const username = userName.normalized;
    this.signInWay.setUserName(userName.control.value);
    this.record.setAuthenticationProvider(userName.isPhone ? 'phone' : 'email', 'norvoId');
    this.tracking.segmentTrack('Login Attempted', { email_anon_user: username, journey: 'login' });
    const device = remembersDevice ? { deviceId: this.device.getDeviceId() } : {};
    return this.authUser.doUserLogin({ username, password, country: this.country, ...device }, 'EL', 'login');
  }
}

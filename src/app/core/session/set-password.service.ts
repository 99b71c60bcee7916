import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TrackingService } from '../analytics/tracking.service';
import { EventsService } from '../events/events.service';
import { paymentStepRoute } from '../names/payment-steps';
import { RouteNames } from '../names/routes';
import { PaymentRoutesService } from '../payment-flow/payment-routes.service';
import { SETTINGS } from '../settings';
import { audience, hasPassword } from '../storage/stored-keys';
import { tabRouteOf } from '../tabs/tab-place';
import { expressSignInHandOver, signUpHandOver } from '../ui/hand-overs';
import { NavigatorService } from '../ui/navigator.service';
import { Auth0Client } from './auth0-client';
import { isInPasswordFlow, startPasswordFlow } from './password-flow';
import { logoutFields } from './session-end-rules';
import { getFirstAndLastName } from './user-detail';

export interface SetPasswordRequest {
  password: string;
  mfa: { deviceId: string };
  appCountry: string;
  email?: string;
  party?: { givenName: string; familyName: string };
}

/** For users who signed in without a password and now need one. */
@Injectable({ providedIn: 'root' })
export class SetPasswordService {
  private readonly auth0 = inject(Auth0Client);
  private readonly events = inject(EventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly router = inject(Router);
  private readonly routes = inject(PaymentRoutesService);
  private readonly settings = inject(SETTINGS);
  private readonly tracking = inject(TrackingService);

  /** Who has a password elsewhere signs in with it; all others make one. */
  async navigateToSignUpForSetPassword(isTokenExpired = false): Promise<void> {
    this.tracking.segmentTrackWithAccountDetails('Logout Attempted', logoutFields({}));
    startPasswordFlow();
    if (hasPassword.get() === true) {
      await this.navigator.forward(this.passwordPage(), expressSignInHandOver.of({ isTokenExpired }));
    } else {
      await this.navigator.forward(`/${RouteNames.signup}`, signUpHandOver.of({ pageType: 'phoneOTP' }));
    }
  }

  /** With a full name the request also names the user. */
  createBodyForSetPassword(user: {
    userPassword: string;
    deviceId: string;
    userEmail?: string;
    userFullName?: string;
  }): SetPasswordRequest {
    const { firstName, lastName } = getFirstAndLastName(user.userFullName);
    return {
      password: user.userPassword,
      mfa: { deviceId: user.deviceId },
      appCountry: this.settings.countryCode,
      ...(user.userEmail ? { email: user.userEmail } : {}),
      ...(user.userFullName === undefined ? {} : { party: { givenName: firstName, familyName: lastName } }),
    };
  }

  /** Has the user's details read anew when the password was set on the way somewhere else. */
  callUserAPIForSetPasswordFlow(): void {
    if (isInPasswordFlow()) this.events.publish('user_accounts_refresh');
  }

  /** The new password opens a session of the identity back end: Auth0's own is over. */
  async doAuth0LogoutAfterSetPassword(): Promise<void> {
    const { auth0Enabled, AUTH0_CLIENT_ID } = this.settings;
    if (auth0Enabled === 'true' && audience.get() === AUTH0_CLIENT_ID) await this.auth0.logoutLocally();
  }

  /** Below the account that is open, else by itself. */
  private passwordPage(): string {
    return tabRouteOf(this.router.url)
      ? this.routes.getPaymentRoute('factura', 'heLogin')
      : `/${paymentStepRoute('factura', 'heLogin')}`;
  }
}

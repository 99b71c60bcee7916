import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TrackingService } from '../analytics/tracking.service';
import { EventsService } from '../events/events.service';
import { paymentStepRoute } from '../names/payment-steps';
import { RouteNames } from '../names/routes';
import { PaymentRoutesService } from '../payment-flow/payment-routes.service';
import { SETTINGS } from '../settings';
import { audience, hasPassword } from '../storage/stored-keys';
import { tabRouteOf } from '../tabs/tab-paths';
import { expressSignInHandOver, signUpHandOver } from '../ui/hand-overs';
import { NavigatorService } from '../ui/navigator.service';
import { Auth0Client } from './auth0-client';
import { isInPasswordFlow, startPasswordFlow } from './password-flow';
import { logoutFields } from './session-end-rules';
import { getFirstAndLastName } from './user-detail';
import { UserInfoService } from './user-info.service';

export interface SetPasswordRequest {
  password: string;
  mfa: { deviceId: string };
  appCountry: string;
  email?: string;
  party?: { givenName: string; familyName: string };
}

/**
 * Opens the page on which the user of a session without a password enters or creates one. Also creates the request that
 * sends the password to the back end.
 */
@Injectable({ providedIn: 'root' })
export class SetPasswordService {
  private readonly auth0 = inject(Auth0Client);
  private readonly events = inject(EventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly router = inject(Router);
  private readonly routes = inject(PaymentRoutesService);
  private readonly settings = inject(SETTINGS);
  private readonly tracking = inject(TrackingService);
  private readonly users = inject(UserInfoService);

  /**
   * Opens the page that asks for the password if the user has one. Otherwise opens the page on which they create one.
   */
  async navigateToSignUpForSetPassword(isTokenExpired = false): Promise<void> {
    this.tracking.segmentTrackWithAccountDetails('Logout Attempted', logoutFields({}));
    startPasswordFlow();
    if (hasPassword.get() === true) {
      await this.navigator.forward(this.passwordPage(), expressSignInHandOver.of({ isTokenExpired }));
    } else {
      await this.navigator.forward(`/${RouteNames.signup}`, signUpHandOver.of({ pageType: 'phoneOTP' }));
    }
  }

  /**
   * Creates the body of the request that sets a password. The request also sets the user's name, but only if the back
   * end doesn't know it yet. `userFullName` can be another person's name, such as the holder's of the card.
   */
  async createBodyForSetPassword(user: {
    userPassword: string;
    deviceId: string;
    userFullName: string;
  }): Promise<SetPasswordRequest> {
    if (!this.users.userInfo()) await this.users.whenFetched();
    const known = this.users.userInfo();
    const { firstName, lastName } = getFirstAndLastName(user.userFullName);
    return {
      password: user.userPassword,
      mfa: { deviceId: user.deviceId },
      appCountry: this.settings.countryCode,
      ...(known?.firstName || known?.lastName ? {} : { party: { givenName: firstName, familyName: lastName } }),
    };
  }

  /** Loads the user's details again after they have set a password within an open session. */
  callUserAPIForSetPasswordFlow(): void {
    if (isInPasswordFlow()) this.events.publish('user_accounts_refresh');
  }

  /**
   * Ends Auth0's session in this browser, because the new password has opened a session of the identity back end
   * instead.
   */
  async doAuth0LogoutAfterSetPassword(): Promise<void> {
    const { auth0Enabled, AUTH0_CLIENT_ID } = this.settings;
    if (auth0Enabled === 'true' && audience.get() === AUTH0_CLIENT_ID) await this.auth0.logoutLocally();
  }

  /** Returns the address of the page that asks for the password. If a tab is open, the page opens within that tab. */
  private passwordPage(): string {
    return tabRouteOf(this.router.url)
      ? this.routes.getPaymentRoute('factura', 'heLogin')
      : `/${paymentStepRoute('factura', 'heLogin')}`;
  }
}

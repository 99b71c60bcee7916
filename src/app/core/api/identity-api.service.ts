import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { NativeHttp } from '@platform/native-http';
import { countryRules } from '../names/countries';
import type { IdentityResponse, SessionTokens, UserBody } from '../records/identity';
import { SETTINGS, auth0Address } from '../settings';
import { CallOptions, KeldaApiService } from './kelda-api.service';

type TokenAnswer = IdentityResponse<SessionTokens>;

/**
 * Answer of the header-enrichment host, which identifies the line: by a hash in device builds, by a code in the web
 * build.
 */
export interface HeaderCheck {
  hash?: string | null;
  code?: string | null;
}

export interface Auth0Tokens {
  access_token?: string | null;
  id_token?: string | null;
  refresh_token?: string | null;
}

/**
 * Signs users in and up, changes passwords, and loads the signed-in user. The interceptor adds the field `trace` to the
 * bodies of most requests that change something.
 */
@Injectable({ providedIn: 'root' })
export class IdentityApiService {
  private readonly api = inject(KeldaApiService);
  private readonly settings = inject(SETTINGS);
  private readonly nativeHttp = inject(NativeHttp);

  private readonly idp = this.settings.auth0Enabled === 'true' ? { idp: 'auth0' } : {};

  // Requests that sign a user in

  userLogin(body: object): Promise<TokenAnswer | undefined> {
    return this.post('/auth/login', body, {
      errorEvent: 'user_login',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/login',
    });
  }

  /** Signs in with the one-time token of a link. */
  loginWithOTT(body: object): Promise<TokenAnswer | undefined> {
    return this.post('/auth/login/ott', body, {
      errorEvent: 'user_login_ott',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/login/ott',
    });
  }

  sendOTP(body: { phone: string; country: string }): Promise<IdentityResponse | undefined> {
    return this.post('/auth/login/phone', body, {
      errorEvent: 'send_OTP',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/login/phone',
    });
  }

  validateOTP(body: { phone: string; country: string; code: string }): Promise<TokenAnswer | undefined> {
    return this.api.putData(this.url('/auth/login/phone'), body, {
      errorEvent: 'validate_OTP',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/login/phone',
    });
  }

  /** Loads a captcha, whose text the user types to request a sign-in link. */
  getCaptcha(
    body: object,
  ): Promise<IdentityResponse<{ requestId?: string | null; image?: string | null }> | undefined> {
    return this.post('/auth/captcha/challenge', body, {
      errorEvent: 'captcha-challenge',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/captcha/challenge',
    });
  }

  sendMagicLink(body: object): Promise<IdentityResponse | undefined> {
    return this.post('/auth/magic-links', body, {
      errorEvent: 'captcha-validate',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/magic-links',
    });
  }

  /** Signs in with the token of a social network. The caller reports failures. */
  getSocialCredentials(body: object): Promise<TokenAnswer | undefined> {
    return this.post('/auth/login/social', body, { report: false, givesUpAfter: 30_000 });
  }

  /**
   * Asks which line the device uses. If the answer has neither hash nor code, the request didn't come from the
   * operator's mobile network.
   */
  async checkHeaderValidity(): Promise<HeaderCheck | undefined> {
    const url = this.settings.heServerUrl + '/norvoid/pub/v2/he';
    if (this.settings.isBrowserBuild === 'true') {
      return this.api.getData<HeaderCheck>(url, { report: false, mayBeEmpty: true });
    }
    try {
      // Use the device's native HTTP client: it sends over the mobile network, which adds the line to the request.
      const headers = { 'Content-Type': 'application/json', apikey: this.settings.contentApiKey };
      const answer = await this.nativeHttp.post(url, {}, headers);
      return answer.data ? JSON.parse(answer.data) : undefined;
    } catch (failure) {
      this.api.getSegmentObject(failure, 'validate_HE', url);
      throw failure;
    }
  }

  generateHECredentials({ code, hash }: HeaderCheck): Promise<TokenAnswer | undefined> {
    const { isBrowserBuild, countryCode, heClientId, heRedirectUrl, heAuth0Enabled } = this.settings;
    const byCode = isBrowserBuild === 'true' && countryRules[countryCode].lineSignIn === 'host';
    const body = {
      ...(byCode ? { code, clientId: heClientId, redirectURL: heRedirectUrl } : { msisdnHash: hash }),
      ...(heAuth0Enabled === 'true' ? { idp: 'auth0' } : {}),
    };
    return this.post('/auth/login/phone/he', body, {
      errorEvent: 'HE_credentials',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/login/phone/he/{hash}',
    });
  }

  // Requests that renew the tokens of a session

  userTokenRefresh(): Promise<TokenAnswer | undefined> {
    return this.api.getData(this.url('/auth/refresh-token'), {
      errorEvent: 'refresh_token',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/refresh-token',
    });
  }

  /**
   * Renews the tokens of an Auth0 session in device builds. Resolves with the HTTP failure instead of rejecting. An
   * answer without `id_token` doesn't renew the session.
   */
  refreshTokenForAuth0Device(refreshToken: string): Promise<Auth0Tokens | HttpErrorResponse | undefined> {
    const { AUTH0_CLIENT_ID, AUTH0_CLIENT_SECRET } = this.settings;
    const body = {
      grant_type: 'refresh_token',
      client_id: AUTH0_CLIENT_ID,
      ...(AUTH0_CLIENT_SECRET ? { client_secret: AUTH0_CLIENT_SECRET } : {}),
      refresh_token: refreshToken,
    };
    const request = this.api.postData<Auth0Tokens>(`${auth0Address(this.settings)}/oauth/token`, body, {
      errorEvent: 'Auth0 refresh token',
      endpointLabel: 'https://{env.AUTH0_DOMAIN}/oauth/token',
    });
    return request.catch(refusal);
  }

  // Requests that register users and change passwords

  /** Requests the one-time code that a user needs to replace a forgotten password. */
  forgotPassword(username: string): Promise<IdentityResponse | undefined> {
    const body = { username, country: this.settings.countryCode, ...this.idp };
    return this.post('/auth/forgot-password', body, {
      mayBeEmpty: true,
      errorEvent: 'forgot_password',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/forgot-password',
    });
  }

  /** Has Auth0 send a mail with which the user replaces their password, in countries whose passwords Auth0 keeps. */
  forgotAuth0Password(email: string): Promise<unknown> {
    const body = { client_id: this.settings.AUTH0_CLIENT_ID, email, connection: 'Username-Password-Authentication' };
    return this.api.postData(`${auth0Address(this.settings)}/dbconnections/change_password`, body, {
      errorEvent: 'forgot_password',
      endpointLabel: 'https://{env.AUTH0_DOMAIN}/dbconnections/change_password',
      mayBeEmpty: true,
    });
  }

  /**
   * Replaces a forgotten password with a new one. The user proves who they are by the one-time code that they received.
   */
  resetPassword(user: {
    username: string;
    confirmationCode: string;
    newPassword: string;
  }): Promise<IdentityResponse | undefined> {
    const body = { ...user, country: this.settings.countryCode, ...this.idp };
    return this.api.putData(this.url('/auth/forgot-password'), body, {
      errorEvent: 'forgot_password',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/forgot-password',
      mayBeEmpty: true,
    });
  }

  /**
   * Registers a new user. If the request fails, resolves with the HTTP failure instead of rejecting, because its status
   * code may only mean that the user has to confirm their phone number.
   */
  createUser(body: object): Promise<IdentityResponse | HttpErrorResponse | undefined> {
    const url = this.url('/users');
    return this.post<IdentityResponse>('/users', body, { errorEvent: 'create_user', endpointLabel: url }).catch(
      refusal,
    );
  }

  sendEmailVerificationCode(body: object): Promise<IdentityResponse | undefined> {
    const path = '/auth/resend-confirmation-code';
    return this.post(path, body, { errorEvent: 'send_email_verification_code', endpointLabel: this.url(path) });
  }

  /** Confirms the phone number of a new user. An e-mail address is confirmed by a link in a mail. */
  confirmSignUp(body: {
    username: string;
    confirmationCode: string;
    country: string;
    deviceId: string;
  }): Promise<IdentityResponse | undefined> {
    return this.post('/auth/confirm-sign-up', body, {
      errorEvent: 'confirm-sign-up',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/confirm-sign-up',
    });
  }

  resendConfirmationCode(body: { username: string; country: string }): Promise<IdentityResponse | undefined> {
    return this.post('/auth/resend-confirmation-code', body, {
      errorEvent: 'resend-confirmation-code',
      endpointLabel: '{IDENTITY_SERVER_URL}/auth/resend-confirmation-code',
    });
  }

  /** Starts to set a password. The answer tells whether `callSetPassword` needs a one-time code. */
  callSetPasswordFlow(user: {
    password: string;
    deviceId: string;
    email?: string;
  }): Promise<IdentityResponse | undefined> {
    const body = {
      password: user.password,
      mfa: { deviceId: user.deviceId },
      appCountry: this.settings.countryCode,
      ...(user.email ? { email: user.email } : {}),
      ...this.idp,
    };
    return this.post('/users/me/auth/set-password-flow', body, {
      errorEvent: 'Set password flow',
      endpointLabel: '{COGNITO_SERVER_URL}/me/auth/set-password-flow',
    });
  }

  /** Sets the password. `errorEvent` is the name of the call in a failure report. */
  callSetPassword(body: object, code?: string, errorEvent = 'Set Password'): Promise<TokenAnswer | undefined> {
    const request = { ...body, ...(code ? { otp: code } : {}), ...this.idp };
    return this.post('/users/me/auth/set-password', request, {
      errorEvent,
      endpointLabel: '{COGNITO_SERVER_URL}/me/auth/set-password',
    });
  }

  // Request that loads the signed-in user

  fectchUserDetailsByUDID(): Promise<IdentityResponse<UserBody> | undefined> {
    return this.api.getData(this.url('/users/me'), {
      errorEvent: 'get_user_by_uuid',
      endpointLabel: '{this.getCognitoServerURL()}/users/me',
    });
  }

  private url(path: string): string {
    return this.api.identityServer + path;
  }

  private post<T>(path: string, body: object, options: CallOptions): Promise<T | undefined> {
    return this.api.postData<T>(this.url(path), body, options);
  }
}

function refusal(failure: unknown): HttpErrorResponse {
  if (failure instanceof HttpErrorResponse) return failure;
  throw failure;
}

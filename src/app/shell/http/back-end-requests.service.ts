import type { HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import type { HeaderName, RequestRules } from './request-rules';

/** Adds to a request the headers and fields that its back end requires, among them the current tokens. */
@Injectable({ providedIn: 'root' })
export class BackEndRequests {
  private readonly settings = inject(SETTINGS);
  private readonly liveTokens = inject(LiveTokensService);
  private readonly tokens = inject(TokensService);
  private readonly deviceIdentity = inject(DeviceIdentityService);

  prepare(request: HttpRequest<unknown>, rules: RequestRules): HttpRequest<unknown> {
    const values = this.headerValues();
    const setHeaders: Record<string, string> = {};
    for (const name of rules.headers) {
      const value = values[name];
      if (value && !(rules.keepsOwnHeaders && request.headers.has(name))) setHeaders[name] = value;
    }
    const isRead = request.method === 'GET';
    return request.clone({
      setHeaders,
      // Bypass the browser's cache for requests with a token. The cache identifies answers by their address, and
      // "/users/me" is the same address for every user.
      cache: isRead && setHeaders['Authorization'] ? 'no-store' : request.cache,
      body: this.withFields(request, rules),
      responseType: rules.answersText ? 'text' : request.responseType,
    });
  }

  private headerValues(): Record<HeaderName, string | undefined> {
    const token = this.liveTokens.idToken();
    // Send the refresh token and the id token only if the identity back end renews the session. It can't renew sessions
    // of Auth0.
    const renewedHere = !this.tokens.isAuth0Session();
    return {
      'Content-Type': 'application/json',
      'client-version': this.settings.appVersion,
      Authorization: token && `Bearer ${token}`,
      'x-api-key': this.settings.identityApiKey,
      'x-refresh-token': renewedHere ? this.liveTokens.refreshToken() : undefined,
      'x-id-token': renewedHere ? token : undefined,
    };
  }

  private withFields({ body, method, url }: HttpRequest<unknown>, { fields }: RequestRules): unknown {
    if (!isRecord(body ?? {})) return body;
    const record = body as { trace?: object } | null;
    if (fields === 'provider' && record && this.isAuth0Country()) {
      return { ...record, idp: 'auth0', appClientId: this.settings.AUTH0_CLIENT_ID };
    }
    if (fields === 'trace' && ['POST', 'PUT', 'DELETE'].includes(method)) {
      return { ...record, trace: { ...record?.trace, ...this.deviceIdentity.getTraceObject(url) } };
    }
    return body;
  }

  private isAuth0Country(): boolean {
    return this.tokens.validateAuth0UnaraCountries();
  }
}

function isRecord(value: unknown): boolean {
  return Object.prototype.toString.call(value) === '[object Object]';
}

import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { IdentityApiService } from '../api/identity-api.service';
import { isRefusal } from '../api/verdict';
import type { SessionTokens } from '../records/identity';
import { SETTINGS } from '../settings';
import { Auth0Client } from './auth0-client';
import { isRefusedForItsTime } from './device-clock.service';
import type { RenewalResult } from './renewal-results';
import { NoSessionError } from './session-writer.service';
import { TokensService } from './tokens.service';

export interface RenewalMethod {
  issuer: 'identity' | 'auth0';
  attempts: number;
  /** True if the message about a wrong clock has a retry button. */
  offersRetry: boolean;
  /** Requests new tokens. Rejects if the request is refused or gets no answer. */
  renew(): Promise<SessionTokens | undefined>;
}

/** Chooses the service that renews a session: the identity back end or Auth0. */
@Injectable({ providedIn: 'root' })
export class RenewalMethods {
  private readonly api = inject(IdentityApiService);
  private readonly auth0 = inject(Auth0Client);
  private readonly tokens = inject(TokensService);
  private readonly onWeb = inject(SETTINGS).isBrowserBuild === 'true';

  /** Returns the way to renew the current session. Undefined if it can't be renewed and ends with its id token. */
  async forSession(): Promise<RenewalMethod | undefined> {
    const isAuth0Session = this.tokens.isAuth0Session();
    if (isAuth0Session && this.onWeb) {
      const renew = () => this.auth0.getTokens({ renewed: true });
      return { issuer: 'auth0', attempts: 1, offersRetry: false, renew };
    }
    const refreshToken = await this.tokens.getRefreshToken();
    if (!refreshToken) return undefined;
    return isAuth0Session
      ? { issuer: 'auth0', attempts: 3, offersRetry: true, renew: () => this.renewOnDevice(refreshToken) }
      : { issuer: 'identity', attempts: 3, offersRetry: true, renew: () => this.renewOnIdentity() };
  }

  private async renewOnIdentity(): Promise<SessionTokens | undefined> {
    return (await this.api.userTokenRefresh())?.body ?? undefined;
  }

  private async renewOnDevice(refreshToken: string): Promise<SessionTokens> {
    const answer = await this.api.refreshTokenForAuth0Device(refreshToken);
    if (answer instanceof HttpErrorResponse) throw answer;
    return { IdToken: answer?.id_token, AccessToken: answer?.access_token, RefreshToken: answer?.refresh_token };
  }
}

/** Error codes of the Auth0 web client for problems of its back end. All other codes are refusals, except "timeout". */
const auth0ServerErrors = ['request_error', 'server_error', 'temporarily_unavailable', 'too_many_requests'];

/** Converts the failure of an attempt into the result of the renewal. */
export function renewalResultOf(failure: unknown): Exclude<RenewalResult, 'renewed' | 'signedOut'> {
  if (isRefusedForItsTime(failure)) return 'clockIsWrong';
  if (failure instanceof HttpErrorResponse) {
    // The back end sends JSON. If the error is a text, the answer came from something else, such as a firewall.
    if (isRefusal(failure)) return typeof failure.error === 'string' ? 'unanswered' : 'refused';
    return failure.status >= 400 ? 'serverError' : 'unanswered';
  }
  if (failure instanceof NoSessionError) return 'refused';
  // Auth0's client also reports "timeout" if it waited too long for another browser tab to renew the session.
  const { error = 'timeout' } = failure as { error?: string };
  if (auth0ServerErrors.includes(error)) return 'serverError';
  return error === 'timeout' ? 'unanswered' : 'refused';
}

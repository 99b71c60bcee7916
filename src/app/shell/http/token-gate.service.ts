import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { EMPTY, type Observable, catchError, defer, switchMap } from 'rxjs';
import type { UnreadRequestFailure } from '@core/api/verdict';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { injectRenewal } from '@core/session/inject-renewal';
import { renewalConsequences } from '@core/session/renewal-results';
import { isTokenExpired } from '@core/session/token-expiry';

/**
 * Delays requests that need the session's token while that token is renewed. If the session ends instead, the requests
 * complete without a value, because the user has already seen a message.
 */
@Injectable({ providedIn: 'root' })
export class TokenGate {
  private readonly liveTokens = inject(LiveTokensService);
  private readonly renew = injectRenewal();

  /**
   * Sends a request by calling `send`. An expired token is renewed first. If the back end refuses the token as expired,
   * `again` sends the request once more with a new one.
   */
  send<T>(send: () => Observable<T>, again: () => Observable<T>): Observable<T> {
    let token: string;
    const first = () => {
      token = this.liveTokens.idToken();
      return send();
    };
    return defer(() => (isTokenExpired() ? this.afterRenewal(first, this.liveTokens.idToken()) : first())).pipe(
      catchError((failure: HttpErrorResponse) => {
        if (!isExpiry(failure)) throw failure;
        const isRenewedSince = token !== this.liveTokens.idToken();
        return isRenewedSince ? again() : this.afterRenewal(again, token, true);
      }),
      catchError(withoutWords),
    );
  }

  private afterRenewal<T>(send: () => Observable<T>, expired: string, skipChecks = false): Observable<T> {
    return defer(() => this.renew({ skipChecks, expired })).pipe(
      switchMap((end) => {
        if (renewalConsequences[end].endsSession) return EMPTY;
        // If the device's clock runs ahead, the token only seems to have expired. If the back end refuses it, too, the
        // token is renewed nevertheless.
        if (end === 'renewed' || end === 'clockIsWrong') return send();
        // If the token can't be renewed now, send the request with the old one, and don't try to renew it again: that
        // would only make the user wait.
        return send().pipe(catchError(withoutWords));
      }),
    );
  }
}

function isExpiry({ status, error }: HttpErrorResponse): boolean {
  return status === 401 && error?.message === 'Expired token';
}

/**
 * Removes the back end's message about an expired token, which is meant for the app. Screens then show their own text.
 */
function withoutWords(failure: HttpErrorResponse): never {
  if (!isExpiry(failure)) throw failure;
  const { status, statusText, headers, url } = failure;
  const withoutError = new HttpErrorResponse({ status, statusText, headers, url: url ?? undefined });
  throw Object.assign(withoutError, { isUnread: true } satisfies UnreadRequestFailure);
}

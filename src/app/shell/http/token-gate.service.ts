import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { EMPTY, type Observable, catchError, defer, switchMap } from 'rxjs';
import type { TurnedAway } from '@core/api/verdict';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { laterRenewal } from '@core/session/later-renewal';
import { renewalEnds } from '@core/session/renewal-ends';
import { isTokenExpired } from '@core/session/token-expiry';

/**
 * Requests that carry the session's token wait here while it gets a new one. When the session ends instead they are
 * dropped: they complete without a value, since the user has been told already.
 */
@Injectable({ providedIn: 'root' })
export class TokenGate {
  private readonly liveTokens = inject(LiveTokensService);
  private readonly renew = laterRenewal();

  /** `again` sends it once more, when the back end finds its token expired. */
  pass<T>(send: () => Observable<T>, again: () => Observable<T>): Observable<T> {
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

  private afterRenewal<T>(send: () => Observable<T>, expired: string, asked = false): Observable<T> {
    return defer(() => this.renew({ asked, expired })).pipe(
      switchMap((end) => {
        if (renewalEnds[end].endsSession) return EMPTY;
        // Nobody renews the session now: asking again would only make the user wait.
        return end === 'renewed' ? send() : send().pipe(catchError(withoutWords));
      }),
    );
  }
}

function isExpiry({ status, error }: HttpErrorResponse): boolean {
  return status === 401 && error?.message === 'Expired token';
}

/** What the back end says of an expired token is meant for the app: users are told in its own words. */
function withoutWords(failure: HttpErrorResponse): never {
  if (!isExpiry(failure)) throw failure;
  const { status, statusText, headers, url } = failure;
  const withoutError = new HttpErrorResponse({ status, statusText, headers, url: url ?? undefined });
  throw Object.assign(withoutError, { isUnread: true } satisfies TurnedAway);
}

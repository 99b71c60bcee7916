import { HttpErrorResponse } from '@angular/common/http';
import { ErrorHandler, Injectable, inject } from '@angular/core';
import { EMPTY, type Observable, catchError, defer, switchMap } from 'rxjs';
import type { TurnedAway } from '@core/api/verdict';
import { injectLater } from '@core/inject-later';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { type RenewalEnd, renewalEnds } from '@core/session/renewal-ends';
import { isTokenExpired } from '@core/session/token-expiry';

/**
 * Requests that carry the session's token wait here while it gets a new one. When the session ends instead they are
 * dropped: they complete without a value, since the user has been told already.
 */
@Injectable({ providedIn: 'root' })
export class TokenGate {
  private readonly liveTokens = inject(LiveTokensService);
  private readonly errors = inject(ErrorHandler);
  private readonly handler = injectLater(async () => {
    const { RefreshTokenHandlerService } = await import('@core/session/refresh-token-handler.service');
    return RefreshTokenHandlerService;
  });

  /** `again` sends it once more, when the back end finds its token expired. */
  pass<T>(send: () => Observable<T>, again: () => Observable<T>): Observable<T> {
    let token: string;
    const first = () => {
      token = this.liveTokens.idToken();
      return send();
    };
    return defer(() => (isTokenExpired() ? this.afterRenewal(first) : first())).pipe(
      catchError((failure: HttpErrorResponse) => {
        if (!isExpiry(failure)) throw failure;
        const isRenewedSince = token !== this.liveTokens.idToken();
        return isRenewedSince ? again() : this.afterRenewal(again, { asked: true });
      }),
      catchError(withoutWords),
    );
  }

  private afterRenewal<T>(send: () => Observable<T>, options?: { asked: boolean }): Observable<T> {
    return defer(() => this.renew(options)).pipe(
      switchMap((end) => {
        if (renewalEnds[end].endsSession) return EMPTY;
        // Nobody renews the session now: asking again would only make the user wait.
        return end === 'renewed' ? send() : send().pipe(catchError(withoutWords));
      }),
    );
  }

  private async renew(options?: { asked: boolean }): Promise<RenewalEnd> {
    try {
      return await (await this.handler()).callRefreshToken(options);
    } catch (failure) {
      // Its code could not be fetched.
      this.errors.handleError(failure);
      return 'unanswered';
    }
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

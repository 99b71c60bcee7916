import type { HttpErrorResponse, HttpInterceptorFn, HttpRequest } from '@angular/common/http';
import { inject, untracked } from '@angular/core';
import { NEVER, Observable, switchMap, takeUntil, tap } from 'rxjs';
import { IS_HELD } from '@core/api/paying-request';
import { DeepLinkService } from '@core/links/deep-link.service';
import { DeviceClockService, isRefusedForItsTime } from '@core/session/device-clock.service';
import { SessionState } from '@core/state/session-state';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { BackEndRequests } from './back-end-requests.service';
import { type HeaderName, placeOf } from './back-ends';
import { TokenGate } from './token-gate.service';

/** What a request carries that is sent again with a new token. */
const headersOfResend: readonly HeaderName[] = ['Content-Type', 'Authorization'];

/** Gives every request what the back end that it goes to asks for, and nothing to anybody else. */
export const HttpTokenInterceptor: HttpInterceptorFn = (marked, next) => {
  const withoutToken = marked.headers.get('noToken') === 'true';
  const request = marked.clone({ headers: marked.headers.delete('noToken') });
  const place = placeOf(request.url, inject(SETTINGS), withoutToken);
  if (!place) return next(request);

  const requests = inject(BackEndRequests);
  const clock = inject(DeviceClockService);
  const gate = inject(TokenGate);
  const links = inject(DeepLinkService);
  const carriesToken = place.headers.includes('Authorization');
  // No answer to a request of one user reaches the next.
  const end = carriesToken ? inject(SessionState).ended : NEVER;
  const hold = (isHeld: boolean) => request.context.set(IS_HELD, isHeld);
  const send = (headers = place.headers) => {
    hold(false);
    return next(requests.complete(request, { ...place, headers })).pipe(
      // With such a token nothing was done.
      tap({
        error: ({ status }: HttpErrorResponse) => hold(status === 401),
        complete: () => carriesToken && links.confirmSession(),
      }),
    );
  };

  hold(carriesToken);
  const answer = inject(TokensService)
    .updateToken()
    .pipe(
      switchMap(() => (carriesToken ? gate.pass(send, () => send(headersOfResend)) : send())),
      tap({
        error: (failure) => isSigned(request) && isRefusedForItsTime(failure) && void clock.presentAWSTimeAlert(),
      }),
      takeUntil(end),
    );
  // What asks in an effect isn't to ask again with each new token.
  return new Observable((caller) => untracked(() => answer.subscribe(caller)));
};

/** Changes of a user are signed with the device's time. */
function isSigned({ method, url }: HttpRequest<unknown>): boolean {
  return method === 'PATCH' && url.includes('/users/');
}

import type { HttpErrorResponse, HttpInterceptorFn, HttpRequest } from '@angular/common/http';
import { inject, untracked } from '@angular/core';
import { NEVER, Observable, switchMap, takeUntil, tap } from 'rxjs';
import { IS_WAITING_FOR_TOKEN } from '@core/api/paying-request';
import { DeepLinkService } from '@core/links/deep-link.service';
import { DeviceClockService, isRefusedForItsTime } from '@core/session/device-clock.service';
import { SessionState } from '@core/state/session-state';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { BackEndRequests } from './back-end-requests.service';
import { type HeaderName, requestRulesFor } from './request-rules';
import { TokenGate } from './token-gate.service';

/** Headers of a request that is sent again with a new token. */
const headersOfResend: readonly HeaderName[] = ['Content-Type', 'Authorization'];

/**
 * Adds to each request the headers and fields that its back end requires. Requests to other servers stay as they are.
 */
export const HttpTokenInterceptor: HttpInterceptorFn = (marked, next) => {
  const withoutToken = marked.headers.get('noToken') === 'true';
  const request = marked.clone({ headers: marked.headers.delete('noToken') });
  const rules = requestRulesFor(request.url, inject(SETTINGS), withoutToken);
  if (!rules) return next(request);

  const requests = inject(BackEndRequests);
  const clock = inject(DeviceClockService);
  const gate = inject(TokenGate);
  const links = inject(DeepLinkService);
  const carriesToken = rules.headers.includes('Authorization');
  // Cancel requests with a token when the session ends, so that no answer reaches the next user.
  const end = carriesToken ? inject(SessionState).ended : NEVER;
  const hold = (isHeld: boolean) => request.context.set(IS_WAITING_FOR_TOKEN, isHeld);
  const send = (headers = rules.headers) => {
    hold(false);
    return next(requests.prepare(request, { ...rules, headers })).pipe(
      // After the status 401, mark the request as not sent, because the back end has refused it without carrying it
      // out.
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
      switchMap(() => (carriesToken ? gate.send(send, () => send(headersOfResend)) : send())),
      tap({
        error: (failure) => isSigned(request) && isRefusedForItsTime(failure) && void clock.presentAWSTimeAlert(),
      }),
      takeUntil(end),
    );
  // Read the token outside the caller's reactive context. An effect that sends a request would otherwise run again
  // whenever the token changes.
  return new Observable((caller) => untracked(() => answer.subscribe(caller)));
};

/**
 * Tells whether the back end refuses the request if the device's clock is wrong. This concerns all changes to the
 * user's data, because their signature contains the time.
 */
function isSigned({ method, url }: HttpRequest<unknown>): boolean {
  return method === 'PATCH' && url.includes('/users/');
}

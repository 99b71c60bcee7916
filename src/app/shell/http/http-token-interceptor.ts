import type { HttpErrorResponse, HttpInterceptorFn, HttpRequest } from '@angular/common/http';
import { inject } from '@angular/core';
import { NEVER, switchMap, takeUntil, tap } from 'rxjs';
import { DeviceClockService } from '@core/session/device-clock.service';
import { SessionState } from '@core/session/session-state';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { BackEndRequests } from './back-end-requests.service';
import { placeOf } from './back-ends';

/** Gives every request what the back end that it goes to asks for, and nothing to anybody else. */
export const HttpTokenInterceptor: HttpInterceptorFn = (marked, next) => {
  const withoutToken = marked.headers.get('noToken') === 'true';
  const request = marked.clone({ headers: marked.headers.delete('noToken') });
  const place = placeOf(request.url, inject(SETTINGS), withoutToken);
  if (!place) return next(request);

  const requests = inject(BackEndRequests);
  const clock = inject(DeviceClockService);
  // No answer to a request of one user reaches the next.
  const end = place.headers.includes('Authorization') ? inject(SessionState).ended : NEVER;

  return inject(TokensService)
    .updateToken()
    .pipe(
      switchMap(() => next(requests.complete(request, place))),
      tap({ error: (failure) => isRefusedForItsTime(request, failure) && void clock.presentAWSTimeAlert() }),
      takeUntil(end),
    );
};

/** Changes of a user are signed with the device's time. */
function isRefusedForItsTime({ method, url }: HttpRequest<unknown>, failure: HttpErrorResponse): boolean {
  const text = failure.error?.message ?? failure.message;
  return method === 'PATCH' && url.includes('/users/') && /^signature (expired|not yet current)/i.test(text);
}

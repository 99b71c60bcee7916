import { FetchBackend, HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { catchError } from 'rxjs';

/**
 * Sends a request with `fetch` if it must bypass the browser's cache, which `XMLHttpRequest` can't do. Failures look
 * the same as with `XMLHttpRequest`.
 */
export const bypassCache: HttpInterceptorFn = (request, next) => {
  if (!request.cache) return next(request);
  return inject(FetchBackend)
    .handle(request)
    .pipe(
      catchError((failure: HttpErrorResponse) => {
        if (!(failure.error instanceof Error)) throw failure;
        // Remove the browser's error message, because screens would show it as a message from the back end.
        const { status, statusText, headers, url } = failure;
        throw new HttpErrorResponse({ status, statusText, headers, url: url ?? request.urlWithParams });
      }),
    );
};

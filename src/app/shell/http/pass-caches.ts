import { FetchBackend, HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { catchError } from 'rxjs';

/** Of the browser's two clients only the newer one can be told to pass by its cache. Both fail alike. */
export const passCaches: HttpInterceptorFn = (request, next) => {
  if (!request.cache) return next(request);
  return inject(FetchBackend)
    .handle(request)
    .pipe(
      catchError((failure: HttpErrorResponse) => {
        if (!(failure.error instanceof Error)) throw failure;
        // The browser's own words stand where those of the back end would.
        const { status, statusText, headers, url } = failure;
        throw new HttpErrorResponse({ status, statusText, headers, url: url ?? request.urlWithParams });
      }),
    );
};

import { FetchBackend, type HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';

/** Of the browser's two clients only the newer one can be told to pass by its cache. */
export const passCaches: HttpInterceptorFn = (request, next) =>
  request.cache ? inject(FetchBackend).handle(request) : next(request);

import { type HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { InjectionToken, inject } from '@angular/core';
import { from, of, switchMap } from 'rxjs';

/**
 * What start-page.js asked the back end while the app's scripts loaded: by address, without the time that some carry.
 * An answer that failed is undefined.
 */
export type EarlyAnswers = Map<string, Promise<unknown>>;

export const EARLY_ANSWERS = new InjectionToken<EarlyAnswers>('early answers');

/** Each answer serves the first request for it. Later ones want what the back end says then. */
export const answerEarly: HttpInterceptorFn = (request, next) => {
  const answers = inject(EARLY_ANSWERS);
  const address = request.urlWithParams.replace(/&timestamp=\d+$/, '');
  const early = answers.get(address);
  if (!early) return next(request);
  answers.delete(address);
  return from(early).pipe(
    switchMap((body) => (body ? of(new HttpResponse({ url: request.url, body })) : next(request))),
  );
};

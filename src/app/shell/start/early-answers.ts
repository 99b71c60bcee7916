import { type HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { InjectionToken, inject } from '@angular/core';
import { from, of, switchMap } from 'rxjs';

/**
 * Answers to the requests that start-page.js sent while the app's scripts were loading. The key is the address of the
 * request without its timestamp. The answer to a failed request is undefined.
 */
export type EarlyAnswers = Map<string, Promise<unknown>>;

export const EARLY_ANSWERS = new InjectionToken<EarlyAnswers>('early answers');

/**
 * Answers the first request for an address with the answer that start-page.js has fetched. Later requests go to the
 * back end, because they need its current answer.
 */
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

import { type Observable, defer, filter, fromEvent, merge, take, timer } from 'rxjs';
import { COMPRAS_REFRESH_DELAY } from '../names/limits';
import { PAGE_SHOWN, isPageVisible } from './hide-page';

/** Emits whenever the user can see the page again. It may emit several times for one return. */
export const pageReturns: Observable<unknown> = merge(
  fromEvent(document, 'visibilitychange'),
  fromEvent(document, PAGE_SHOWN),
).pipe(filter(isPageVisible));

/** Runs `work` at once if the user can see the page, or else as soon as they see it again. */
export function whenPageVisible(work: () => void): void {
  if (isPageVisible()) work();
  else pageReturns.pipe(take(1)).subscribe(work);
}

/**
 * Starts a stopwatch, and returns a function that reads it in milliseconds. It compares two clocks, and the longer time
 * counts: the device's clock may be set back, and the browser's own clock may stop while the device sleeps.
 */
export function stopwatch(): () => number {
  const date = Date.now();
  const steady = performance.now();
  return () => Math.round(Math.max(Date.now() - date, performance.now() - steady));
}

/** Starts to measure the age of the data that are loaded now. The returned function tells whether they are old. */
export function trackAge(): () => boolean {
  const age = stopwatch();
  return () => age() >= COMPRAS_REFRESH_DELAY;
}

/** Emits once, as soon as data that are loaded at the subscription are old and the user can see the page. */
export const whenOld: Observable<unknown> = defer(() => {
  const isOld = trackAge();
  return merge(timer(COMPRAS_REFRESH_DELAY), pageReturns).pipe(
    filter(() => isPageVisible() && isOld()),
    take(1),
  );
});

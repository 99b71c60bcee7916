import { type Observable, map, takeWhile, timer } from 'rxjs';
import { stopwatch } from './when-page-visible';

/** Counts down to 0, also while the device is busy or asleep, and if the user sets its clock meanwhile. */
export function secondsLeft(seconds: number): Observable<number> {
  const passed = stopwatch();
  return timer(0, 1000).pipe(
    map(() => Math.max(0, Math.ceil(seconds - passed() / 1000))),
    takeWhile((left) => left > 0, true),
  );
}

import { type Observable, map, takeWhile, timer } from 'rxjs';

/** Counts down to 0 by the device's clock, which goes on while the device is busy or asleep. */
export function secondsLeft(seconds: number): Observable<number> {
  const end = Date.now() + seconds * 1000;
  return timer(0, 1000).pipe(
    map(() => Math.max(0, Math.ceil((end - Date.now()) / 1000))),
    takeWhile((left) => left > 0, true),
  );
}

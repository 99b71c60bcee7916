import { Injectable, WritableSignal, signal } from '@angular/core';
import { Observable, Subject } from 'rxjs';

/**
 * Everything in memory that belongs to the signed-in user is made here, and so returns to its start
 * value when the session ends: nothing of one user reaches the next, and no list is kept by hand.
 */
@Injectable({ providedIn: 'root' })
export class SessionState {
  private readonly resets: (() => void)[] = [];
  private readonly end$ = new Subject<void>();

  /** Emits when the session ends. Requests that carry the session's token stop here, so no late answer comes. */
  readonly ended: Observable<void> = this.end$.asObservable();

  value<T>(): WritableSignal<T | undefined>;
  value<T>(start: T): WritableSignal<T>;
  value<T>(start?: T): WritableSignal<T | undefined> {
    const state = signal(start);
    this.onEnd(() => state.set(start));
    return state;
  }

  /** For state that is no signal. Only for services that live as long as the app. */
  onEnd(reset: () => void): void {
    this.resets.push(reset);
  }

  end(): void {
    this.end$.next();
    for (const reset of this.resets) reset();
  }
}

import { Injectable, WritableSignal, signal } from '@angular/core';
import { Observable, Subject } from 'rxjs';

/**
 * Creates the state that belongs to the signed-in user. Each value is reset when the session ends, so that no data of
 * one user reach the next.
 */
@Injectable({ providedIn: 'root' })
export class SessionState {
  private readonly resets: (() => void)[] = [];
  private readonly end$ = new Subject<void>();

  /**
   * Emits when the session ends. Requests that carry the session's token are cancelled then, so that no answer arrives
   * late.
   */
  readonly ended: Observable<void> = this.end$.asObservable();

  value<T>(): WritableSignal<T | undefined>;
  value<T>(start: T): WritableSignal<T>;
  value<T>(start?: T): WritableSignal<T | undefined> {
    const state = signal(start);
    this.onEnd(() => state.set(start));
    return state;
  }

  /**
   * Registers a function that clears data of the user when the session ends. Signals that `value` creates are cleared
   * by themselves. Only services that live as long as the app may register a function. If the app is closed during a
   * sign-out, the function doesn't run. Code that keeps personal data outside browser storage must therefore also check
   * at the next start whether the same user is still signed in.
   */
  onEnd(reset: () => void): void {
    this.resets.push(reset);
  }

  end(): void {
    this.end$.next();
    for (const reset of this.resets) reset();
  }
}

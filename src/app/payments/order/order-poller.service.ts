import { DestroyRef, Injectable, inject } from '@angular/core';
import type { Observable, Subscription } from 'rxjs';
import type { PollEnd } from './order-poll';

/**
 * Runs one poll at a time for a page, and stops it when the page is destroyed. Pages list this service in their
 * `providers`.
 */
@Injectable()
export class OrderPoller {
  private readonly destroyRef = inject(DestroyRef);
  private polling?: Subscription;

  constructor() {
    this.destroyRef.onDestroy(() => this.stop());
  }

  /** Returns the outcome of the order, or undefined if the poll was stopped or replaced, or the session ended. */
  follow(poll: Observable<PollEnd>): Promise<PollEnd | undefined> {
    this.stop();
    // The user may have left the page before the payment was answered.
    if (this.destroyRef.destroyed) return Promise.resolve(undefined);
    return new Promise((resolve) => {
      this.polling = poll.subscribe(resolve);
      this.polling.add(() => resolve(undefined));
    });
  }

  stop(): void {
    this.polling?.unsubscribe();
  }
}

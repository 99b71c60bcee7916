import { DestroyRef, Injectable, inject } from '@angular/core';
import type { Observable, Subscription } from 'rxjs';
import type { PollEnd } from './order-poll';

/**
 * Polls the back end for the outcome of a page's order. One poll runs at a time, and it stops when the page is
 * destroyed. Each page lists this service in its `providers`.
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
    // Start no poll if the user left the page while the payment was being sent.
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

import { DestroyRef, Injectable, inject } from '@angular/core';
import type { Observable, Subscription } from 'rxjs';
import type { PollEnd } from './order-poll';

/** A page's one poll. Pages list it in their `providers`: it stops with the page. */
@Injectable()
export class OrderPoller {
  private readonly destroyRef = inject(DestroyRef);
  private polling?: Subscription;

  constructor() {
    this.destroyRef.onDestroy(() => this.stop());
  }

  /** How the order ended; nothing when the poll was stopped or replaced, or the session ended. */
  follow(poll: Observable<PollEnd>): Promise<PollEnd | undefined> {
    this.stop();
    // The page may have been left while the payment itself was out.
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

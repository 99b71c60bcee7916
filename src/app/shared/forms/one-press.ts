import { signal } from '@angular/core';

const SHORTEST = 500;

/** The press of a button that sends something: until its end, and a moment longer, a second one does nothing. */
export class OnePress {
  private readonly busy = signal(false);
  readonly isBusy = this.busy.asReadonly();

  async run(work: () => Promise<void>): Promise<void> {
    if (this.busy()) return;
    this.busy.set(true);
    const pause = new Promise((end) => setTimeout(end, SHORTEST));
    try {
      await work();
    } finally {
      await pause;
      this.busy.set(false);
    }
  }
}

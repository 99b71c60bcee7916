import { signal } from '@angular/core';

const SHORTEST = 500;

/**
 * Runs the work of a button that sends something. Further presses do nothing until the work has ended, and for at least
 * half a second.
 */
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

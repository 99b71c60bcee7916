import { Injectable, computed, signal, untracked } from '@angular/core';

/** Milliseconds. */
const TAKING_OVER = 500;

/** All outlines that are shown. Where one page takes over from another, they go on as if they were the same. */
@Injectable({ providedIn: 'root' })
export class Outlines {
  private readonly shown = signal(0);
  private beganAt = 0;
  private endedAt = -TAKING_OVER;

  readonly areShown = computed(() => this.shown() > 0);

  /** Gives for how many milliseconds outlines have stood already. */
  begin(): number {
    const now = performance.now();
    if (!untracked(this.areShown) && now - this.endedAt > TAKING_OVER) this.beganAt = now;
    this.shown.update((shown) => shown + 1);
    return now - this.beganAt;
  }

  end(): void {
    this.shown.update((shown) => shown - 1);
    this.endedAt = performance.now();
  }
}

import { Injectable, computed, signal, untracked } from '@angular/core';

/** Milliseconds within which new outlines continue the previous ones. */
const TAKING_OVER = 500;

/**
 * Tracks all visible outlines. When one page replaces another, the new outlines continue the animation of the old ones.
 */
@Injectable({ providedIn: 'root' })
export class Outlines {
  private readonly shown = signal(0);
  private beganAt = 0;
  private endedAt = -TAKING_OVER;

  readonly areShown = computed(() => this.shown() > 0);

  /** Registers an outline. Returns how many milliseconds ago the outlines appeared. */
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

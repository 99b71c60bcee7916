import { Injectable, computed, signal, untracked } from '@angular/core';

/** Milliseconds within which new loading placeholders continue the animation of the previous ones. */
const TAKING_OVER = 500;

/** Tracks the loading placeholders ("outlines") on screen, so that their animation continues from page to page. */
@Injectable({ providedIn: 'root' })
export class Outlines {
  private readonly shown = signal(0);
  private beganAt = 0;
  private endedAt = -TAKING_OVER;

  readonly areShown = computed(() => this.shown() > 0);

  /** Registers a placeholder. Returns how many milliseconds ago the placeholders on screen appeared. */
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

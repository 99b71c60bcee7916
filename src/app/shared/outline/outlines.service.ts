import { Injectable, computed, signal, untracked } from '@angular/core';

/**
 * If a placeholder appears within this time in milliseconds after the previous ones have disappeared, it continues
 * their animation.
 */
const TAKING_OVER = 500;

/** Tracks the loading placeholders ("outlines") on screen, so that their animation continues from page to page. */
@Injectable({ providedIn: 'root' })
export class Outlines {
  private readonly shown = signal(0);
  private beganAt = 0;
  private endedAt = -TAKING_OVER;

  readonly areShown = computed(() => this.shown() > 0);

  /** Registers a loading placeholder. Returns how many milliseconds ago the first placeholder on screen appeared. */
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

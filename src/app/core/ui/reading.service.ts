import { Injectable, computed, signal } from '@angular/core';

/** Class of elements that react while pages wait, such as the buttons for help, menu and sign-out. */
const ALWAYS_USABLE = 'always-usable';

/**
 * Tracks work that only reads data. It doesn't darken the page: a thin bar shows that the next page is loading, unless
 * the page shows loading placeholders ("outlines"). Until the work ends, the page can be scrolled but not pressed, so
 * that nothing opens twice. Elements of the class "always-usable" still react. The side menu is blocked only while the
 * bar is shown.
 */
@Injectable({ providedIn: 'root' })
export class ReadingService {
  private readonly readers = signal(0);
  private readonly bars = signal(0);

  readonly isReading = computed(() => this.readers() > 0);
  readonly hasBar = computed(() => this.bars() > 0);
  /**
   * True if only loading placeholders show that something is loading. The next page then replaces them without an
   * animation.
   */
  readonly hasOutlines = computed(() => this.isReading() && !this.hasBar());

  constructor() {
    // Clicks are stopped here, because the keyboard causes them too, and because the page is disabled only a moment
    // later.
    document.addEventListener('click', (event) => this.holdBack(event), true);
  }

  /** Runs work that only reads. `hasOutlines` means that the page itself shows loading placeholders. */
  async during<T>(work: () => T | PromiseLike<T>, { hasOutlines = false } = {}): Promise<T> {
    const count = (step: number) => {
      this.readers.update((readers) => readers + step);
      if (!hasOutlines) this.bars.update((bars) => bars + step);
    };
    count(1);
    try {
      return await work();
    } finally {
      count(-1);
    }
  }

  private holdBack(event: MouseEvent): void {
    const pressed = event.target as Element;
    const waits = this.hasBar() ? '#main-content, ion-menu' : '#main-content';
    // Clicks made by code pass, because downloads click links of their own.
    if (!this.isReading() || !event.isTrusted || !pressed.closest(waits)) return;
    if (pressed.closest(`.${ALWAYS_USABLE}`)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }
}

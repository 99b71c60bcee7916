import { Injectable, computed, signal } from '@angular/core';

/**
 * CSS class of elements that the user can press while taps on the page are blocked, such as the buttons for help, menu
 * and sign-out.
 */
const ALWAYS_USABLE = 'always-usable';

/**
 * Blocks taps while the app only reads data, for example before the next page opens, so that nothing opens twice. The
 * page isn't darkened and can still be scrolled. A thin bar shows that something is loading, unless the page shows
 * loading placeholders ("outlines"). Elements with the class "always-usable" still react, and so does the side menu
 * while no bar is shown.
 */
@Injectable({ providedIn: 'root' })
export class ReadingService {
  private readonly readers = signal(0);
  private readonly bars = signal(0);

  readonly isReading = computed(() => this.readers() > 0);
  readonly hasBar = computed(() => this.bars() > 0);
  /**
   * True if the open page shows loading placeholders, and no progress bar, while the app loads data. If another page
   * opens then, it appears without an animation.
   */
  readonly hasOutlines = computed(() => this.isReading() && !this.hasBar());

  constructor() {
    // Ignore clicks while the app loads data or the next page. The style that blocks taps isn't enough, because it
    // doesn't stop the keyboard, and takes effect a moment too late.
    document.addEventListener('click', (event) => this.blockClick(event), true);
  }

  /**
   * Runs a function that loads data, and blocks taps until it has ended. If `hasOutlines` is true, no progress bar
   * appears, because the page itself shows loading placeholders.
   */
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

  private blockClick(event: MouseEvent): void {
    const pressed = event.target as Element;
    const waits = this.hasBar() ? '#main-content, ion-menu' : '#main-content';
    // Block only clicks of the user (`isTrusted`), because the app itself clicks a link in code to download a file.
    if (!this.isReading() || !event.isTrusted || !pressed.closest(waits)) return;
    if (pressed.closest(`.${ALWAYS_USABLE}`)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }
}

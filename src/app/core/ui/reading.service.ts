import { Injectable, computed, signal } from '@angular/core';

/** Class of elements that react while pages wait, such as the buttons for help, menu and sign-out. */
const ALWAYS_USABLE = 'always-usable';

/**
 * For work that only reads: nothing darkens. A thin bar tells that the next page is on its way, unless the page shows
 * the outlines of what is coming. Pages can be scrolled meanwhile, but not pressed, so that nothing opens twice.
 * Elements of the class "always-usable" can be pressed all the same. The side menu waits only for the next page.
 */
@Injectable({ providedIn: 'root' })
export class ReadingService {
  private readonly readers = signal(0);
  private readonly bars = signal(0);

  readonly isReading = computed(() => this.readers() > 0);
  readonly hasBar = computed(() => this.bars() > 0);
  /** The next page takes the place of its own outlines: it doesn't move in. */
  readonly hasOutlines = computed(() => this.isReading() && !this.hasBar());

  constructor() {
    // Keys press, too; and the page learns a moment later that it can't be pressed.
    document.addEventListener('click', (event) => this.holdBack(event), true);
  }

  /** `hasOutlines`: the page shows what is coming by itself. */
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
    // Downloads press their own links.
    if (!this.isReading() || !event.isTrusted || !pressed.closest(waits)) return;
    if (pressed.closest(`.${ALWAYS_USABLE}`)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }
}

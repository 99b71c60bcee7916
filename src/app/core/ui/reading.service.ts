import { Injectable, computed, signal } from '@angular/core';

/**
 * For work that only reads: nothing darkens. A thin bar tells that the next page is on its way, unless the page shows
 * the outlines of what is coming. Pages can be scrolled meanwhile, but not pressed, so that nothing opens twice.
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
    // Downloads press their own links.
    if (!this.isReading() || !event.isTrusted || !(event.target as Element).closest('#main-content, ion-menu')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }
}

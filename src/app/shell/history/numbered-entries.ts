import { PathLocationStrategy } from '@angular/common';
import { Injectable } from '@angular/core';

/** Key in the browser's history state that contains the number of the entry. */
const NUMBER = 'entry';

/**
 * Numbers the entries that the app adds to the browser's history. Browsers don't tell which of their buttons was
 * pressed: the numbers tell the back button from the forward button, and whether an earlier entry belongs to the app.
 */
@Injectable({ providedIn: 'root' })
export class NumberedEntries extends PathLocationStrategy {
  private open = this.number();

  /** True if the browser's last move led forward. */
  isForward = false;

  /**
   * Called in place of the browser's way back if no earlier entry belongs to the app, for example in a new browser tab.
   */
  backFromFirst: () => unknown = () => undefined;

  override onPopState(react: Parameters<PathLocationStrategy['onPopState']>[0]): void {
    super.onPopState((event) => {
      const number = this.number();
      this.isForward = number > this.open;
      this.open = number;
      react(event);
    });
  }

  override pushState(state: unknown, ...address: [title: string, url: string, queryParams: string]): void {
    this.open++;
    super.pushState(this.numbered(state), ...address);
  }

  override replaceState(state: unknown, ...address: [title: string, url: string, queryParams: string]): void {
    super.replaceState(this.numbered(state), ...address);
  }

  override back(): void {
    if (this.open) super.back();
    else this.backFromFirst();
  }

  private numbered(state: unknown): object {
    return { ...(state as object), [NUMBER]: this.open };
  }

  private number(): number {
    return Number((this.getState() as Record<string, unknown> | null)?.[NUMBER] ?? 0);
  }
}

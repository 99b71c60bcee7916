import { Injectable, computed, inject, signal, untracked } from '@angular/core';
import { OverlaysService } from './overlays.service';

/** Milliseconds after which nobody should wait without a word. */
const LONG_WAIT = 6000;
/** Milliseconds in which the next work may take over what is shown: two overlays in a row would flicker. */
const HAND_OVER = 150;

/**
 * The spinner over the whole screen. It is counted: several users share one, and it goes with the last of them.
 * It also covers alerts, so a question to the user is asked after the work, not within it.
 */
@Injectable({ providedIn: 'root' })
export class LoadingService {
  private readonly overlays = inject(OverlaysService);
  private readonly users = signal(0);
  private isAside = false;
  private spinner?: Spinner;
  private ending?: ReturnType<typeof setTimeout>;

  readonly isLoading = computed(() => this.users() > 0);

  /**
   * Shows the overlay while the work runs, and gives it back on every way out. `words`: for who waits long.
   * `firstWords`: what it says until then.
   */
  async during<T>(tag: string, work: () => T | PromiseLike<T>, words?: string, firstWords?: string): Promise<T> {
    this.showLoading(tag);
    if (firstWords) this.spinner?.say(firstWords);
    const wait = words ? setTimeout(() => this.spinner?.say(words), LONG_WAIT) : undefined;
    try {
      return await work();
    } finally {
      clearTimeout(wait);
      this.hideLoading();
    }
  }

  /** Every call needs its `hideLoading`; `during` sees to that. */
  showLoading(tag = ''): void {
    this.users.update((users) => users + 1);
    this.update(tag);
  }

  hideLoading(): void {
    if (!untracked(this.isLoading)) return;
    this.users.update((users) => users - 1);
    this.update();
  }

  /** While something stands in place of the app: what its pages wait for must not cover that. */
  standAside(isAside: boolean): void {
    this.isAside = isAside;
    this.update();
  }

  private update(tag = ''): void {
    // An effect that shows the overlay must not run again because of it.
    const isWanted = untracked(this.isLoading) && !this.isAside;
    const isEnding = this.ending !== undefined;
    clearTimeout(this.ending);
    this.ending = undefined;
    if (!isWanted) {
      if (this.spinner?.isShown && !this.isAside) this.ending = setTimeout(() => this.close(), HAND_OVER);
      else this.close();
      return;
    }
    // Its words were about the work that has ended.
    if (isEnding) this.spinner?.say('');
    if (this.spinner) return;
    const cssClass = `${tag} generic-loader`.trim();
    // What it says later is read out, too.
    const htmlAttributes = { 'aria-label': 'Cargando', 'aria-live': 'polite' };
    this.spinner = new Spinner(this.overlays.loading({ spinner: 'crescent', cssClass, htmlAttributes }));
  }

  private close(): void {
    this.ending = undefined;
    this.spinner?.close();
    this.spinner = undefined;
  }
}

/**
 * Milliseconds after which the overlay goes without its movement. Another window that opens at that moment keeps the
 * framework from hearing that the movement has ended, and then it would cover the app for ever.
 */
const CLOSING_LIMIT = 1000;

/** The framework ignores a dismissal that comes before the presentation has finished, so it waits for that here. */
class Spinner {
  private wanted = true;
  isShown = false;
  private element?: HTMLIonLoadingElement;
  private readonly shown: Promise<HTMLIonLoadingElement | undefined>;

  constructor(created: Promise<HTMLIonLoadingElement>) {
    this.shown = this.show(created).catch(() => undefined);
  }

  close(): void {
    this.wanted = false;
    const timer = setTimeout(() => this.remove(), CLOSING_LIMIT);
    void this.shown.then((element) => element?.dismiss()).finally(() => clearTimeout(timer));
  }

  say(words: string): void {
    void this.shown.then((element) => {
      if (element) element.message = words;
    });
  }

  private async show(created: Promise<HTMLIonLoadingElement>): Promise<HTMLIonLoadingElement | undefined> {
    const element = await created;
    if (!this.wanted) {
      element.remove();
      return undefined;
    }
    this.element = element;
    await element.present();
    this.isShown = true;
    return element;
  }

  private remove(): void {
    this.element?.remove();
    // As after a dismissal, the page beneath can be read again.
    document.dispatchEvent(new Event('ionLoadingDidDismiss'));
  }
}

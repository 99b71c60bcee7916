import { Injectable, computed, inject, signal, untracked } from '@angular/core';
import { OverlaysService } from './overlays.service';

/** Milliseconds after which the overlay shows a text that explains the wait. */
const LONG_WAIT = 6000;
/**
 * Milliseconds for which the overlay stays open after the last caller has released it. Work that starts within this
 * time reuses the overlay, which would otherwise flicker.
 */
const CLOSING_DELAY = 150;

/**
 * Spinner over the whole screen (the loading overlay). Several callers share one overlay, which closes when the last of
 * them has released it. It also covers alerts, so questions to the user must come after the work, not within it.
 */
@Injectable({ providedIn: 'root' })
export class LoadingService {
  private readonly overlays = inject(OverlaysService);
  private readonly callers = signal(0);
  private isHidden = false;
  private spinner?: Spinner;
  private ending?: ReturnType<typeof setTimeout>;

  readonly isLoading = computed(() => this.callers() > 0);

  /**
   * Shows the overlay while the work runs, and releases it even if the work fails. The overlay shows `firstWords` from
   * the start, and `words` after a long wait.
   */
  async during<T>(tag: string, work: () => T | PromiseLike<T>, words?: string, firstWords?: string): Promise<T> {
    this.showLoading(tag);
    if (firstWords) this.spinner?.setMessage(firstWords);
    const wait = words ? setTimeout(() => this.spinner?.setMessage(words), LONG_WAIT) : undefined;
    try {
      return await work();
    } finally {
      clearTimeout(wait);
      this.hideLoading();
    }
  }

  /** Shows the overlay until `hideLoading` is called. Prefer `during`, which always makes that call. */
  showLoading(tag = ''): void {
    this.callers.update((callers) => callers + 1);
    this.update(tag);
  }

  hideLoading(): void {
    if (!untracked(this.isLoading)) return;
    this.callers.update((callers) => callers - 1);
    this.update();
  }

  /** Hides the overlay while another screen, such as the offline page, replaces the app. */
  setHidden(isHidden: boolean): void {
    this.isHidden = isHidden;
    this.update();
  }

  private update(tag = ''): void {
    // Read `isLoading` untracked, because an effect that calls `showLoading` would otherwise run again whenever
    // `isLoading` changes.
    const isWanted = untracked(this.isLoading) && !this.isHidden;
    const isEnding = this.ending !== undefined;
    clearTimeout(this.ending);
    this.ending = undefined;
    if (!isWanted) {
      if (this.spinner?.isShown && !this.isHidden) this.ending = setTimeout(() => this.close(), CLOSING_DELAY);
      else this.close();
      return;
    }
    // If the overlay is still open after earlier work, remove the message about that work.
    if (isEnding) this.spinner?.setMessage('');
    if (this.spinner) return;
    const cssClass = `${tag} generic-loader`.trim();
    // `aria-live` makes screen readers announce a message that is set later.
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
 * Milliseconds after which a closing overlay is removed without its animation. If a dialog opens at the same moment,
 * the framework may never notice the end of the animation, and the overlay would cover the app forever.
 */
const CLOSING_LIMIT = 1000;

const OPEN_DIALOGS = ':is(ion-alert, ion-modal):not(.overlay-hidden)';

/** Returns the element that can have the focus: that of the framework's buttons is in their shadow DOM. */
const controlOf = (element?: Element) =>
  (element?.shadowRoot?.querySelector('button, a') ?? element) as HTMLElement | undefined;

/**
 * One spinner element of the framework. The framework ignores `dismiss` until `present` has finished, so `close` waits
 * for that.
 */
class Spinner {
  private wanted = true;
  isShown = false;
  private element?: HTMLIonLoadingElement;
  /** Control that had the focus before the overlay opened. */
  private focused?: Element;
  private readonly shown: Promise<HTMLIonLoadingElement | undefined>;

  constructor(created: Promise<HTMLIonLoadingElement>) {
    this.shown = this.show(created).catch(() => undefined);
  }

  close(): void {
    this.wanted = false;
    const timer = setTimeout(() => this.remove(), CLOSING_LIMIT);
    const closed = this.shown.then((element) => element?.dismiss());
    void closed.then(() => this.returnFocus()).finally(() => clearTimeout(timer));
  }

  setMessage(words: string): void {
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
    // Take the focus from the page, because the framework would return it there even if a dialog is opening.
    this.focused = document.activeElement ?? undefined;
    controlOf(this.focused)?.blur();
    await element.present();
    this.isShown = true;
    return element;
  }

  /** Returns the focus, unless something else has taken it or a dialog covers the control. */
  private returnFocus(): void {
    const isTaken = document.activeElement && document.activeElement !== document.body;
    const dialog = [...document.querySelectorAll(OPEN_DIALOGS)].at(-1) ?? document;
    if (this.focused && !isTaken && dialog.contains(this.focused)) controlOf(this.focused)?.focus();
  }

  private remove(): void {
    this.element?.remove();
    // Send the event that the framework sends when it closes an overlay, so that `OverlaysService` makes the page
    // readable for screen readers again.
    document.dispatchEvent(new Event('ionLoadingDidDismiss'));
  }
}

import { Injectable, Injector, afterNextRender, inject } from '@angular/core';

/** An overlay keeps the focus to itself, and gives it back to a page that may be gone by then. */
const overlayEnds = ['ionLoadingDidDismiss', 'ionAlertDidDismiss', 'ionModalDidDismiss'];

/** Fields for a code that was sent to the user, or that they read from a picture. */
const codeFields = 'input[autocomplete=one-time-code], #user-captcha-field';

/**
 * Who can't see that the page changed hears it: the focus goes to its heading, or back to what was pressed on it. Pages
 * that place it themselves keep it. (The framework has a service for this, but the Tab key passes over whatever that one
 * has focused, with all that it holds.)
 */
@Injectable({ providedIn: 'root' })
export class PageFocus {
  private readonly injector = inject(Injector);
  private readonly pressed = new WeakMap<Element, HTMLElement>();
  private page?: HTMLElement;
  /** First field of the modal above the page. */
  private field?: HTMLInputElement | null;

  begin(): void {
    document.addEventListener('click', (event) => this.remember(event), true);
    // It doesn't bubble.
    document.addEventListener('ionViewDidEnter', ({ target }) => this.enter(target as HTMLElement), true);
    for (const end of overlayEnds) document.addEventListener(end, () => this.afterDrawing(() => this.resume()));
  }

  private remember(event: Event): void {
    const isControl = (element: EventTarget) => element instanceof HTMLElement && element.matches('button, a');
    const control = event.composedPath().find(isControl);
    const page = (event.target as Element).closest('.ion-page');
    if (control && page) this.pressed.set(page, control as HTMLElement);
  }

  private enter(page: HTMLElement): void {
    if (page.closest('ion-modal')) {
      // A list would open.
      this.field = page.querySelector<HTMLInputElement>('input:not([role=combobox])');
      this.field?.focus();
      return;
    }
    this.page = page;
    this.afterDrawing(() => !page.contains(document.activeElement) && this.place());
  }

  private resume(): void {
    const active = document.activeElement;
    const field = this.field?.isConnected ? this.field : this.codeField();
    if (!field) return this.isLost() ? this.place() : undefined;
    // A user who has gone on to the next field would type into this one again. A refusal may have emptied both.
    const isInNext = active instanceof HTMLInputElement && !isBeneath(active) && (active.value || field.value);
    if (!isInNext) field.focus();
  }

  /** Until then the frame around the page shows the last one's heading, or none. */
  private afterDrawing(work: () => void): void {
    afterNextRender({ read: work }, { injector: this.injector });
  }

  /** It is on nothing, or on what can't be seen any more. Whoever has gone on to a field keeps it. */
  private isLost(): boolean {
    const active = document.activeElement;
    return !active || active === document.body || active.matches('.ion-page') || !isShown(active) || isBeneath(active);
  }

  private codeField(): HTMLInputElement | undefined {
    const fields = Array.from(this.page?.querySelectorAll<HTMLInputElement>(codeFields) ?? []);
    return fields.find((field) => isShown(field) && !isBeneath(field));
  }

  private place(): void {
    const { page } = this;
    // Another overlay may lie above it.
    if (!page || isBeneath(page)) return;
    const control = this.codeField() ?? this.pressed.get(page);
    this.pressed.delete(page);
    if (control && isShown(control)) return control.focus({ preventScroll: true });
    const start = headingOf(page) ?? page;
    start.tabIndex = -1;
    start.focus({ preventScroll: true });
  }
}

/** Its own, or that of the frame around it, or that of its first card. */
function headingOf(page: Element): HTMLElement | undefined {
  const shown = (tag: 'h1' | 'h2') =>
    Array.from(document.querySelectorAll(tag)).filter((heading) => isShown(heading) && heading.textContent?.trim());
  const isWithin = (heading: Element) => page.contains(heading);
  const isAround = (heading: Element) => heading.closest('.ion-page')?.contains(page);
  return shown('h1').find(isWithin) ?? shown('h1').find(isAround) ?? shown('h2').find(isWithin);
}

const isBeneath = (element: Element) => element.closest('[aria-hidden=true]') !== null;

function isShown(element: Element): boolean {
  return element.getClientRects().length > 0;
}

import { Injectable, Injector, afterEveryRender, afterNextRender, inject } from '@angular/core';

/**
 * Events that the framework sends after the loading overlay, an alert or a modal has closed. The framework then returns
 * the focus to the page below, which may no longer exist.
 */
const overlayEnds = ['ionLoadingDidDismiss', 'ionAlertDidDismiss', 'ionModalDidDismiss'];

/**
 * Selects the fields that get the focus when their page opens: those for a one-time code or a captcha, and the only
 * field of the page for a contact or another number. Leaves out a contact or number that was refused, because its error
 * disappears when the field gets the focus.
 */
const firstFields =
  'input[autocomplete=one-time-code], #user-captcha-field, :is(#phoneOrEmail, #phoneNo):not([aria-invalid=true])';

/**
 * Moves the focus when another page opens, so that screen readers announce it. The heading of the page gets the focus,
 * unless the user comes back to the page: then the control that they pressed there gets it. A page may also set the
 * focus itself. The framework's own service isn't used, because after it has focused an element, the Tab key skips
 * everything inside that element.
 */
@Injectable({ providedIn: 'root' })
export class PageFocus {
  private readonly injector = inject(Injector);
  private readonly pressed = new WeakMap<Element, Spot>();
  private focused?: Spot;
  /** Heading that has the focus, because the control that had it was removed. */
  private standIn?: HTMLElement;
  private page?: HTMLElement;
  /** First field of the modal that is open. */
  private field?: HTMLInputElement | null;

  begin(): void {
    document.addEventListener('click', (event) => this.remember(event), true);
    // Listen in the capture phase, because the event `ionViewDidEnter` doesn't bubble.
    document.addEventListener('ionViewDidEnter', ({ target }) => this.enter(target as HTMLElement), true);
    document.addEventListener('focusin', ({ target }) => this.note(target as HTMLElement));
    afterEveryRender({ read: () => this.recover() }, { injector: this.injector });
    for (const end of overlayEnds) document.addEventListener(end, () => this.afterDrawing(() => this.resume()));
  }

  private remember(event: Event): void {
    const isControl = (element: EventTarget) => element instanceof HTMLElement && element.matches('button, a');
    const control = event.composedPath().find(isControl);
    // In the framework's buttons, the pressed control is in a shadow DOM, from which `closest` can't find the page.
    const spot = spotOf(event.target as HTMLElement);
    if (control && spot) this.pressed.set(spot.page, { ...spot, control: control as HTMLElement });
  }

  private note(element: HTMLElement): void {
    const isHeading = element.getAttribute('tabindex') === '-1';
    this.focused = (!isHeading && spotOf(element)) || this.focused;
  }

  private enter(page: HTMLElement): void {
    if (page.closest('ion-modal')) {
      // Skip fields that offer a list, because the list would open.
      this.field = page.querySelector<HTMLInputElement>('input:not([role=combobox])');
      // Keep the focus of a user who has begun to fill in the form while the modal was still opening.
      if (!page.contains(document.activeElement?.closest('input') ?? null)) this.field?.focus();
      return;
    }
    this.page = page;
    this.afterDrawing(() => {
      const active = document.activeElement;
      if (!page.contains(active) || active === this.standIn) this.setFocus();
    });
  }

  private resume(): void {
    const active = document.activeElement;
    const field = this.field?.isConnected ? this.field : this.firstField();
    if (!field) return this.isLost() ? this.setFocus() : undefined;
    // Focus `field`: the first field of the open modal or, without a modal, that of the page. Keep the focus in another
    // field if the user has begun to fill in the form. If that field and `field` are both empty, the page may have
    // cleared them after a refusal, so the user starts again in `field`.
    const isInNext = active instanceof HTMLInputElement && !isBeneath(active) && (active.value || field.value);
    if (!isInNext) field.focus();
  }

  /** Moves the focus to a heading if the focused control was removed, as when the user deletes an entry of a list. */
  private recover(): void {
    const { focused } = this;
    if (!focused || focused.control.isConnected || document.activeElement !== document.body) return;
    if (!isShown(focused.page) || isBeneath(focused.page)) return;
    this.focused = undefined;
    focusHeading(focused.page, focused);
    this.standIn = (document.activeElement as HTMLElement | null) ?? undefined;
  }

  /**
   * Waits until the new page is drawn. Before that, the header above it shows the heading of the previous page, or
   * none.
   */
  private afterDrawing(work: () => void): void {
    afterNextRender({ read: work }, { injector: this.injector });
  }

  /** Tells whether no element has the focus, or only one that is no longer visible. */
  private isLost(): boolean {
    const active = document.activeElement;
    return !active || active === document.body || active.matches('.ion-page') || !isShown(active) || isBeneath(active);
  }

  private firstField(): HTMLInputElement | undefined {
    const fields = Array.from(this.page?.querySelectorAll<HTMLInputElement>(firstFields) ?? []);
    return fields.find((field) => isShown(field) && !isBeneath(field));
  }

  private setFocus(): void {
    const { page, standIn } = this;
    // Don't focus a page that an alert, a modal or the loading overlay still covers. If a control of the modal was
    // removed, and a heading there got the focus instead, focus that heading again.
    if (!page || isBeneath(page)) {
      if (standIn && isShown(standIn) && !isBeneath(standIn)) standIn.focus({ preventScroll: true });
      else if (this.isLost()) focusDialog();
      return;
    }
    const pressed = this.pressed.get(page);
    const control = this.firstField() ?? pressed?.control;
    this.pressed.delete(page);
    if (control && isShown(control)) control.focus({ preventScroll: true });
    else focusHeading(page, pressed ?? this.focused);
  }
}

/** Control with its card and page. If the control is removed, the heading of the card or page gets the focus. */
interface Spot {
  control: HTMLElement;
  card: HTMLElement | null;
  page: HTMLElement;
}

/**
 * Finds the card and the page that contain a control. Returns undefined for controls that aren't part of a page, such
 * as the buttons of an alert.
 */
function spotOf(control: HTMLElement): Spot | undefined {
  const page = control.closest<HTMLElement>('.ion-page:not(ion-app)');
  return page ? { control, card: control.closest<HTMLElement>('.card'), page } : undefined;
}

/**
 * Focuses the heading of the page. If the control in `removed` has disappeared from a card, focuses the heading of that
 * card instead.
 */
function focusHeading(page: HTMLElement, removed?: Spot): void {
  const near = removed?.control.isConnected ? undefined : removed?.card?.querySelector<HTMLElement>('h2');
  const start = near && isShown(near) ? near : (headingOf(page) ?? page);
  start.tabIndex = -1;
  start.focus({ preventScroll: true });
}

/**
 * Focuses the open alert or modal. The framework does this only when the dialog opens, and a loading overlay that is
 * still opening then takes the focus away from it.
 */
function focusDialog(): void {
  const dialog = Array.from(document.querySelectorAll(':is(ion-alert, ion-modal):not(.overlay-hidden)')).at(-1);
  const frame = (dialog?.shadowRoot ?? dialog)?.querySelector<HTMLElement>('.ion-overlay-wrapper');
  frame?.focus({ preventScroll: true });
}

/** Returns the heading of the page. If it has none, returns that of the header above it, or that of its first card. */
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

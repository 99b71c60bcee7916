import { Injectable, Injector, afterEveryRender, afterNextRender, inject } from '@angular/core';

/** Events of overlays that have closed. An overlay returns the focus to a page that may be gone by then. */
const overlayEnds = ['ionLoadingDidDismiss', 'ionAlertDidDismiss', 'ionModalDidDismiss'];

/** Fields for a code that was sent to the user, or that they read from a picture. */
const codeFields = 'input[autocomplete=one-time-code], #user-captcha-field';

/**
 * Moves the focus when the page changes, so that screen readers announce the new page. The page's heading gets the
 * focus, or, if the user comes back to the page, the control that they pressed there. If a page sets the focus itself,
 * it stays there. The framework's own service for this isn't used: after it has focused an element, the Tab key skips
 * everything inside that element.
 */
@Injectable({ providedIn: 'root' })
export class PageFocus {
  private readonly injector = inject(Injector);
  private readonly pressed = new WeakMap<Element, Spot>();
  private focused?: Spot;
  /** Heading that received the focus after the focused control was removed. */
  private standIn?: HTMLElement;
  private page?: HTMLElement;
  /** First field of the modal above the page. */
  private field?: HTMLInputElement | null;

  begin(): void {
    document.addEventListener('click', (event) => this.remember(event), true);
    // Listen in the capture phase, because this event doesn't bubble.
    document.addEventListener('ionViewDidEnter', ({ target }) => this.enter(target as HTMLElement), true);
    document.addEventListener('focusin', ({ target }) => this.note(target as HTMLElement));
    afterEveryRender({ read: () => this.recover() }, { injector: this.injector });
    for (const end of overlayEnds) document.addEventListener(end, () => this.afterDrawing(() => this.resume()));
  }

  private remember(event: Event): void {
    const isControl = (element: EventTarget) => element instanceof HTMLElement && element.matches('button, a');
    const control = event.composedPath().find(isControl);
    // The framework's buttons have the pressed control in their shadow DOM, from which `closest` can't find the page.
    const spot = spotOf(event.target as HTMLElement);
    if (control && spot) this.pressed.set(spot.page, { ...spot, control: control as HTMLElement });
  }

  private note(element: HTMLElement): void {
    const isHeading = element.getAttribute('tabindex') === '-1';
    this.focused = (!isHeading && spotOf(element)) || this.focused;
  }

  private enter(page: HTMLElement): void {
    if (page.closest('ion-modal')) {
      // Skip combo boxes, because they would open their list.
      this.field = page.querySelector<HTMLInputElement>('input:not([role=combobox])');
      this.field?.focus();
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
    const field = this.field?.isConnected ? this.field : this.codeField();
    if (!field) return this.isLost() ? this.setFocus() : undefined;
    // After an overlay has closed, focus the first field, unless the user has already moved on to another one. If both
    // fields are empty, the page may have cleared them after a refusal, and the user starts again in the first.
    const isInNext = active instanceof HTMLInputElement && !isBeneath(active) && (active.value || field.value);
    if (!isInNext) field.focus();
  }

  /** Moves the focus to a heading if the focused control was removed, such as a card that was deleted from a list. */
  private recover(): void {
    const { focused } = this;
    if (!focused || focused.control.isConnected || document.activeElement !== document.body) return;
    if (!isShown(focused.page) || isBeneath(focused.page)) return;
    this.focused = undefined;
    focusHeading(focused.page, focused);
    this.standIn = (document.activeElement as HTMLElement | null) ?? undefined;
  }

  /** Waits until the page is drawn. Before that, the frame around it shows the previous heading, or none. */
  private afterDrawing(work: () => void): void {
    afterNextRender({ read: work }, { injector: this.injector });
  }

  /** Tells whether nothing has the focus, or only an element that can't be seen any more. */
  private isLost(): boolean {
    const active = document.activeElement;
    return !active || active === document.body || active.matches('.ion-page') || !isShown(active) || isBeneath(active);
  }

  private codeField(): HTMLInputElement | undefined {
    const fields = Array.from(this.page?.querySelectorAll<HTMLInputElement>(codeFields) ?? []);
    return fields.find((field) => isShown(field) && !isBeneath(field));
  }

  private setFocus(): void {
    const { page, standIn } = this;
    // Don't move the focus to a page that another overlay still covers. If that is a modal from which the focused control
    // was removed, the heading that replaced it gets the focus back.
    if (!page || isBeneath(page)) {
      if (standIn && isShown(standIn) && !isBeneath(standIn)) standIn.focus({ preventScroll: true });
      return;
    }
    const pressed = this.pressed.get(page);
    const control = this.codeField() ?? pressed?.control;
    this.pressed.delete(page);
    if (control && isShown(control)) control.focus({ preventScroll: true });
    else focusHeading(page, pressed ?? this.focused);
  }
}

/** Position of a control in its page, which is needed if the control is removed. */
interface Spot {
  control: HTMLElement;
  card: HTMLElement | null;
  page: HTMLElement;
}

/** Returns the position of a control. Undefined for alerts and other overlays, which aren't part of a page. */
function spotOf(control: HTMLElement): Spot | undefined {
  const page = control.closest<HTMLElement>('.ion-page:not(ion-app)');
  return page ? { control, card: control.closest<HTMLElement>('.card'), page } : undefined;
}

/**
 * Focuses the page's heading. If `removed` is no longer in the page, the heading of its card gets the focus instead.
 */
function focusHeading(page: HTMLElement, removed?: Spot): void {
  const near = removed?.control.isConnected ? undefined : removed?.card?.querySelector<HTMLElement>('h2');
  const start = near && isShown(near) ? near : (headingOf(page) ?? page);
  start.tabIndex = -1;
  start.focus({ preventScroll: true });
}

/** Returns the page's own heading, otherwise that of the frame around it, otherwise that of its first card. */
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

import { Directive } from '@angular/core';

/** Longer than a double tap takes. */
const MOMENT = 500;
/** Two taps of one finger never meet quite the same point. */
const FINGER = 48;

/**
 * A button that leaves the page. The second tap of a double tap does nothing: it would leave the next page as well, or
 * press what takes the button's place.
 */
@Directive({ selector: 'button[keldaWayBack]', host: { '(click)': 'rest($event)' } })
export class WayBackDirective {
  protected rest(tap: MouseEvent): void {
    // A key or a script pressed it.
    if (!tap.detail) return;
    const end = new AbortController();
    const meet = (next: MouseEvent): void => {
      // As the finger tapped, however late a slow phone hears of it.
      if (next.timeStamp - tap.timeStamp > MOMENT) return end.abort();
      const distance = Math.hypot(next.clientX - tap.clientX, next.clientY - tap.clientY);
      // A click without a count is no tap, but what a button makes of one to send its form.
      if (distance > FINGER || !next.detail) return;
      next.preventDefault();
      next.stopImmediatePropagation();
    };
    document.addEventListener('click', meet, { capture: true, signal: end.signal });
  }
}

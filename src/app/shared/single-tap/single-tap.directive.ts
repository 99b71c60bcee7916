import { Directive } from '@angular/core';

/** Milliseconds within which a second tap counts as part of a double tap. */
const MOMENT = 500;
/** Greatest distance in pixels between the two taps of a double tap. */
const FINGER = 48;

/**
 * Button that leaves the page. The second tap of a double tap is ignored: it would also leave the next page, or press
 * the button that appears in the same position.
 */
@Directive({ selector: 'button[keldaSingleTap]', host: { '(click)': 'ignoreSecondTap($event)' } })
export class SingleTapDirective {
  protected ignoreSecondTap(tap: MouseEvent): void {
    // A press by key or script is never part of a double tap.
    if (!tap.detail) return;
    const end = new AbortController();
    const meet = (next: MouseEvent): void => {
      // The time stamps tell when the finger tapped, even if a slow phone reports the tap late.
      if (next.timeStamp - tap.timeStamp > MOMENT) return end.abort();
      const distance = Math.hypot(next.clientX - tap.clientX, next.clientY - tap.clientY);
      // `detail` is 0 if the click isn't a tap: a button creates such a click to send its form.
      if (distance > FINGER || !next.detail) return;
      next.preventDefault();
      next.stopImmediatePropagation();
    };
    document.addEventListener('click', meet, { capture: true, signal: end.signal });
  }
}

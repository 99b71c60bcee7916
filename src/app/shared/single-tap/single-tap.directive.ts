import { Directive } from '@angular/core';

/** Milliseconds within which a second tap counts as part of a double tap. */
const MOMENT = 500;
/** Greatest distance in pixels between the two taps of a double tap. */
const FINGER = 48;

/**
 * Ignores the second tap of a double tap on a button that leaves the page. That tap would also leave the next page, or
 * press the button that appears in the same position.
 */
@Directive({ selector: 'button[keldaSingleTap]', host: { '(click)': 'ignoreSecondTap($event)' } })
export class SingleTapDirective {
  protected ignoreSecondTap(tap: MouseEvent): void {
    // `detail` is 0 if a key or a script has pressed the button, so no double tap can follow.
    if (!tap.detail) return;
    const end = new AbortController();
    const meet = (next: MouseEvent): void => {
      // The time stamps tell when the finger tapped, even if a slow phone reports the tap late.
      if (next.timeStamp - tap.timeStamp > MOMENT) return end.abort();
      const distance = Math.hypot(next.clientX - tap.clientX, next.clientY - tap.clientY);
      // Let a click with the `detail` 0 pass: it isn't a tap, but comes from a script, or from a button that sends its
      // form.
      if (distance > FINGER || !next.detail) return;
      next.preventDefault();
      next.stopImmediatePropagation();
    };
    document.addEventListener('click', meet, { capture: true, signal: end.signal });
  }
}

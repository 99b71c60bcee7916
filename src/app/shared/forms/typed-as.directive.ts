import { Directive, ElementRef, inject, input } from '@angular/core';
import { digitsOf } from './typed-digits';

/**
 * Returns the typed text in the format of its field. `before` is the text that the field showed before the user typed.
 */
export type TextFormat = (text: string, before: string) => string;

/** Formats the text of a field while the user types, for example a date or an amount. */
@Directive({ selector: 'input[keldaTypedAs]' })
export class TypedAsDirective {
  readonly keldaTypedAs = input<TextFormat>();

  constructor() {
    keepFormat(() => this.keldaTypedAs());
  }
}

/**
 * Keeps the text of a field in the format `format`, including pasted text. Directives call this in their constructor.
 */
export function keepFormat(format: () => TextFormat | undefined): void {
  const field: HTMLInputElement = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  let before = '';
  const reshape = () => {
    const typed = field.value;
    const shown = format()?.(typed, before) ?? typed;
    before = shown;
    if (shown === typed) return;
    // Keep the cursor behind the same digit, although the format adds or removes other characters.
    const cursor = field.selectionStart ?? typed.length;
    field.value = shown;
    const place = cursor === typed.length ? shown.length : placeAfter(digitsOf(typed.slice(0, cursor)).length, shown);
    field.setSelectionRange(place, place);
  };
  // Listen in the capture phase, so that the text is formatted before any other code reads it.
  field.addEventListener('input', reshape, { capture: true });
}

function placeAfter(digits: number, text: string): number {
  let place = 0;
  for (let left = digits; left > 0 && place < text.length; place++) if (/\d/.test(text[place])) left--;
  return place;
}

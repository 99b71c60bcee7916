import { Directive, ElementRef, inject, input } from '@angular/core';
import { digitsOf } from './typed-digits';

/** Gives what was typed, and what stood there before it, the form in which the field shows it. */
export type TypedForm = (text: string, before: string) => string;

/** Brings a field of digits into its form while it is typed, and keeps the cursor at its digit. */
@Directive({ selector: 'input[keldaTypedAs]' })
export class TypedAsDirective {
  private before = '';

  readonly keldaTypedAs = input<TypedForm>();

  constructor() {
    const element: HTMLInputElement = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
    // Before anybody else reads the field.
    element.addEventListener('input', () => this.reshape(element), { capture: true });
  }

  private reshape(element: HTMLInputElement): void {
    const typed = element.value;
    const shown = this.keldaTypedAs()?.(typed, this.before) ?? typed;
    this.before = shown;
    if (shown === typed) return;
    const cursor = element.selectionStart ?? typed.length;
    element.value = shown;
    const place = cursor === typed.length ? shown.length : placeAfter(digitsOf(typed.slice(0, cursor)).length, shown);
    element.setSelectionRange(place, place);
  }
}

function placeAfter(digits: number, text: string): number {
  let place = 0;
  for (let left = digits; left > 0 && place < text.length; place++) if (/\d/.test(text[place])) left--;
  return place;
}

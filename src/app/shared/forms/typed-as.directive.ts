import { Directive, ElementRef, inject, input } from '@angular/core';
import { digitsOf } from './typed-digits';

/** Gives what was typed, and what stood there before it, the form in which the field shows it. */
export type TypedForm = (text: string, before: string) => string;

/** Brings a field of digits into its form while it is typed. */
@Directive({ selector: 'input[keldaTypedAs]' })
export class TypedAsDirective {
  readonly keldaTypedAs = input<TypedForm>();

  constructor() {
    keepForm(() => this.keldaTypedAs());
  }
}

/** For the constructor of a directive: its field always has the form, also of what is pasted. */
export function keepForm(form: () => TypedForm | undefined): void {
  const field: HTMLInputElement = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  let before = '';
  const reshape = () => {
    const typed = field.value;
    const shown = form()?.(typed, before) ?? typed;
    before = shown;
    if (shown === typed) return;
    // The cursor stays at its digit.
    const cursor = field.selectionStart ?? typed.length;
    field.value = shown;
    const place = cursor === typed.length ? shown.length : placeAfter(digitsOf(typed.slice(0, cursor)).length, shown);
    field.setSelectionRange(place, place);
  };
  // Before anybody else reads the field.
  field.addEventListener('input', reshape, { capture: true });
}

function placeAfter(digits: number, text: string): number {
  let place = 0;
  for (let left = digits; left > 0 && place < text.length; place++) if (/\d/.test(text[place])) left--;
  return place;
}

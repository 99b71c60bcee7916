import { Directive, ElementRef, forwardRef, inject } from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';

/** A text field of a form that only ever holds digits, also of what is pasted. */
@Directive({
  selector: 'input[keldaOnlyNumber]',
  host: { '(input)': 'filter()', '(blur)': 'touched()' },
  providers: [{ provide: NG_VALUE_ACCESSOR, multi: true, useExisting: forwardRef(() => KeldaOnlyNumberDirective) }],
})
export class KeldaOnlyNumberDirective implements ControlValueAccessor {
  private readonly input = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private inputValue = '';
  private changed: (value: string) => void = () => undefined;
  protected touched: () => void = () => undefined;

  writeValue(value: unknown): void {
    this.input.value = this.inputValue = String(value ?? '');
  }

  registerOnChange(changed: (value: string) => void): void {
    this.changed = changed;
  }

  registerOnTouched(touched: () => void): void {
    this.touched = touched;
  }

  setDisabledState(isDisabled: boolean): void {
    this.input.disabled = isDisabled;
  }

  protected filter(): void {
    const digits = this.input.value.replace(/[^0-9]/g, '');
    // Writing the same text would move the cursor to its end.
    if (digits !== this.input.value) this.input.value = digits;
    if (digits === this.inputValue) return;
    this.inputValue = digits;
    this.changed(digits);
  }
}

import { Component, effect, inject, input, output } from '@angular/core';
import { type FormControl, type ValidationErrors, Validators } from '@angular/forms';
import { numberForLengthLimits, typedNumber } from '@core/accounts/phone-numbers';
import type { BackendField } from '@core/records/backend';
import { SETTINGS } from '@core/settings';
import { ContactNumberService } from '@core/ui/contact-number.service';
import { validatorsOf } from './configured-field';
import { FormFieldComponent } from './form-field.component';

/**
 * Field for the number of another line, which can also come from the device's contacts. The component sets the
 * validators of its control, and shows the error of an invalid number.
 */
@Component({
  selector: 'kelda-other-number-field',
  imports: [FormFieldComponent],
  template: `
    <kelda-form-field
      [fieldId]="fieldId()"
      [messageId]="messageId()"
      [field]="field()"
      [control]="control()"
      [typedAs]="asNumber"
      [messageOf]="messageOf"
    >
      @if (hasContacts) {
        <button type="button" class="icon-button" [disabled]="control().disabled" (click)="pickContact()">
          <img src="assets/imgs/contact.png" alt="Elegir de mis contactos" />
        </button>
      }
    </kelda-form-field>
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  host: { '(focusin)': 'clearRefusal()' },
})
export class OtherNumberFieldComponent {
  private readonly contacts = inject(ContactNumberService);
  private readonly country = inject(SETTINGS).countryCode;

  readonly fieldId = input.required<string>();
  readonly messageId = input<string>();
  /** Field as the back end describes it. Its `description` is shown when the number is invalid. */
  readonly field = input.required<BackendField & { description?: string | null }>();
  readonly control = input.required<FormControl<string>>();
  /** Emits when the user has chosen a number from the device's contacts. */
  readonly picked = output<void>();

  protected readonly hasContacts = this.contacts.hasContacts;
  protected readonly asNumber = (text: string) => typedNumber(text, this.country);
  protected readonly messageOf = (errors: ValidationErrors) => this.field().description || wrongLength(errors);

  constructor() {
    effect(() => {
      const control = this.control();
      const countedText = (typed: string, minLength: number) => numberForLengthLimits(typed, minLength, this.country);
      control.setValidators([Validators.required, ...validatorsOf(this.field(), { countedText })]);
      control.updateValueAndValidity();
    });
  }

  /**
   * Removes the error of a number that the back end refused, as soon as the user returns to the field to correct it.
   */
  protected clearRefusal(): void {
    if (this.control().hasError('refused')) this.control().updateValueAndValidity();
  }

  protected async pickContact(): Promise<void> {
    const number = await this.contacts.pick();
    if (!number) return;
    this.control().setValue(number);
    this.control().markAsDirty();
    this.picked.emit();
  }
}

function wrongLength({ minlength, maxlength }: ValidationErrors): string | undefined {
  if (minlength) return `Ingresa los ${minlength.requiredLength} dígitos del número.`;
  return maxlength && `El número tiene ${maxlength.requiredLength} dígitos como máximo.`;
}

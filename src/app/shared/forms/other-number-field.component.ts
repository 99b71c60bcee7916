import { Component, inject, input, output } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { ContactNumberService } from '@core/ui/contact-number.service';
import { FormFieldComponent, type ShownField } from './form-field.component';
import { digitsOf } from './typed-digits';

/** The field for the number of another line, which can also come from the device's contacts. */
@Component({
  selector: 'kelda-other-number-field',
  imports: [FormFieldComponent],
  template: `
    <kelda-form-field
      [fieldId]="fieldId()"
      [messageId]="messageId()"
      [field]="field()"
      [control]="control()"
      [typedAs]="digitsOf"
      [messageOf]="description"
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
  host: { '(focusin)': 'forgive()' },
})
export class OtherNumberFieldComponent {
  private readonly contacts = inject(ContactNumberService);

  readonly fieldId = input.required<string>();
  readonly messageId = input<string>();
  /** Its description says what kind of number is wanted when another is typed. */
  readonly field = input.required<ShownField & { description?: string | null }>();
  readonly control = input.required<FormControl<string>>();
  /** The number is a contact's now. */
  readonly picked = output<void>();

  protected readonly hasContacts = this.contacts.hasContacts;
  protected readonly digitsOf = digitsOf;
  protected readonly description = () => this.field().description ?? undefined;

  /** What was found wrong is told until somebody sets about mending it. */
  protected forgive(): void {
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

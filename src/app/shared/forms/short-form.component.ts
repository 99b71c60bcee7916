/*
 * Draws one form field for each description it gets and runs the caller's `send` when the button
 * is pressed. The caller owns the form group and its validators, while this component chooses the
 * messages and blocks repeated presses through `OnePress`.
 */
import { Component, input } from '@angular/core';
import { type FormControl, type FormGroup, ReactiveFormsModule, type ValidationErrors } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { emailMessage } from './configured-field';
import { FormFieldComponent } from './form-field.component';
import { blurTextField } from './blur-text-field';
import { OnePress } from './one-press';

export interface ShortFormField {
  /**
   * Names the control in the form group and also tracks the field in the list, so it must be
   * unique and exist in the group.
   */
  readonly id: string;
  readonly label: string;
  readonly type?: string;
  readonly autocomplete?: string;
  readonly maxLength?: number;
}

/**
 * Form with a few fields and a button that sends them. The button is disabled while a field is invalid, and while the
 * form is being sent.
 */
@Component({
  selector: 'kelda-short-form',
  imports: [FormFieldComponent, IonButton, ReactiveFormsModule, TranslatePipe],
  template: `
    <form [formGroup]="form()" (keydown.enter)="blurTextField()">
      @for (field of fields(); track field.id) {
        <kelda-form-field
          [fieldId]="field.id"
          [label]="field.label | translate"
          [control]="controlOf(field)"
          [type]="field.type"
          [autocomplete]="field.autocomplete"
          [maxLength]="field.maxLength"
          [messageOf]="messageOf"
        />
      }
      <ion-button
        expand="block"
        [id]="buttonId()"
        [disabled]="form().invalid || press.isBusy()"
        (click)="press.run(send())"
      >
        {{ button() | translate }}
      </ion-button>
    </form>
  `,
})
export class ShortFormComponent {
  readonly form = input.required<FormGroup>();
  readonly fields = input.required<readonly ShortFormField[]>();
  readonly buttonId = input.required<string>();
  readonly button = input.required<string>();
  /**
   * Holds a function. In the template `send()` only reads it, and `press.run` calls it unless an
   * earlier run is still busy.
   */
  readonly send = input.required<() => Promise<void>>();

  /**
   * Templates reach only members of the class, so the imported function needs a field.
   */
  protected readonly blurTextField = blurTextField;
  protected readonly messageOf = messageOf;
  protected readonly press = new OnePress();

  protected controlOf({ id }: ShortFormField): FormControl<string> {
    return this.form().controls[id] as FormControl<string>;
  }
}

/**
 * The first match wins, so an empty field asks to be completed before its format or length
 * matters. Errors unknown here and to `emailMessage` give undefined.
 */
function messageOf(errors: ValidationErrors): string | undefined {
  if (errors['required'] || errors['whitespace']) return 'Completa este campo.';
  if (errors['phone'] || errors['pattern']) return 'Ingresa un número de teléfono válido.';
  return emailMessage(errors);
}

import { Component, computed, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type FormControl, ReactiveFormsModule, type ValidationErrors } from '@angular/forms';
import { startWith, switchMap } from 'rxjs';
import { listOf } from '@core/format/values';
import type { BackendField, ListOf } from '@core/records/backend';
import { lengthMessage } from './configured-field';
import { fieldNames } from './field-names';
import { type TextFormat, TypedAsDirective } from './typed-as.directive';

/** Form field as the back end describes it. Its validation rules are left out, because the form control has them. */
export type ShownField = Omit<BackendField, 'validations'>;

interface FieldOption {
  value?: string | number | null;
  label?: string | null;
}

/**
 * One form field, often described by the back end: its label, the text field or choice, and the message below it.
 *
 *     <kelda-form-field fieldId="email" [field]="config.email" [control]="form.controls.email" />
 */
@Component({
  selector: 'kelda-form-field',
  imports: [ReactiveFormsModule, TypedAsDirective],
  templateUrl: './form-field.component.html',
  styleUrl: './form-field.component.scss',
  host: { class: 'field' },
})
export class FormFieldComponent {
  readonly fieldId = input.required<string>();
  /** Overrides the id of the element that shows the message below the field. */
  readonly messageId = input<string>();
  readonly field = input<ShownField>({});
  readonly control = input.required<FormControl>();
  /** Overrides the label that the back end sends for this field. */
  readonly label = input<string>();
  readonly type = input<string | null>();
  /** Value of the HTML attribute `autocomplete`: the kind of stored data with which browsers may fill in the field. */
  readonly autocomplete = input<string>();
  readonly typedAs = input<TextFormat>();
  /** Kind of keyboard that phones show. */
  readonly inputMode = input<'numeric' | 'decimal'>();
  readonly maxLength = input<number>();
  /**
   * True if the closed drop-down list shows the short value of the chosen option, because there is little room. The
   * open list still shows the labels.
   */
  readonly showsValue = input(false);
  /** Address of a picture at the start of the field. */
  readonly icon = input<string>();
  /** Text below the field while it has no error. */
  readonly hint = input<string | null>();
  /**
   * Returns the message for the errors of the text. A refusal by the back end (the error "refused") is shown as it is.
   */
  readonly messageOf = input<(errors: ValidationErrors) => string | undefined>(lengthMessage);

  protected readonly name = computed(
    () => this.label() ?? (this.field().label || fieldNames[this.fieldId()] || this.field().placeholder),
  );
  private readonly change = toSignal(
    toObservable(this.control).pipe(switchMap((control) => control.events.pipe(startWith(undefined)))),
  );
  /** Errors of the typed text. They are shown only after the user has typed something. */
  private readonly errors = computed(() => {
    this.change();
    return this.control().dirty ? this.control().errors : null;
  });
  protected readonly isInvalid = computed(() => this.errors() !== null);
  protected readonly message = computed(() => {
    const errors = this.errors();
    return (errors && (errors['refused'] ?? this.messageOf()(errors))) ?? this.hint() ?? '';
  });
  protected readonly options = computed(() => {
    const options = listOf(this.field().options as ListOf<FieldOption>);
    return options.length ? options : undefined;
  });
  protected readonly describedBy = computed(() => this.messageId() ?? `${this.fieldId()}Message`);
  protected readonly shownValue = computed(() => {
    this.change();
    return this.showsValue() ? String(this.control().value ?? '') : '';
  });
  protected readonly inputType = computed(() => {
    const type = this.type() ?? this.field().type ?? 'text';
    // Use a field for telephone numbers, because number and date fields refuse the blanks and slashes that the app
    // adds.
    return ['number', 'date'].includes(type) ? 'tel' : type;
  });
}

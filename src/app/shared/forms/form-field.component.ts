import { Component, computed, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type FormControl, ReactiveFormsModule, type ValidationErrors } from '@angular/forms';
import { startWith, switchMap } from 'rxjs';
import { listOf } from '@core/format/values';
import type { BackendField, ListOf } from '@core/records/backend';
import { lengthMessage } from './configured-field';
import { fieldNames } from './field-names';
import { type TypedForm, TypedAsDirective } from './typed-as.directive';

/** The rules are those of its control. */
export type ShownField = Omit<BackendField, 'validations'>;

interface FieldOption {
  value?: string | number | null;
  label?: string | null;
}

/**
 * One field, often described by the back end: its label, the text field or choice, and what stands under it.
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
  /** Of what stands under the field, where pages know it by another name. */
  readonly messageId = input<string>();
  readonly field = input<ShownField>({});
  readonly control = input.required<FormControl>();
  /** In place of the field's own. */
  readonly label = input<string>();
  readonly type = input<string | null>();
  /** How browsers fill it in. */
  readonly autocomplete = input<string>();
  readonly typedAs = input<TypedForm>();
  /** The keys that phones offer. */
  readonly inputMode = input<'numeric' | 'decimal'>();
  readonly maxLength = input<number>();
  /** A choice in a narrow place shows its short code; its list has the labels. */
  readonly showsValue = input(false);
  /** Stands at the start of the field. */
  readonly icon = input<string>();
  /** Stands under the field while nothing else is to be said of it. */
  readonly hint = input<string | null>();
  /** What is wrong with the text. What the back end found, as the error "refused", speaks for itself. */
  readonly messageOf = input<(errors: ValidationErrors) => string | undefined>(lengthMessage);

  protected readonly name = computed(
    () => this.label() ?? (this.field().label || fieldNames[this.fieldId()] || this.field().placeholder),
  );
  private readonly change = toSignal(
    toObservable(this.control).pipe(switchMap((control) => control.events.pipe(startWith(undefined)))),
  );
  /** Nobody is told off before they have typed. */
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
    // Browsers refuse the blanks and slashes with which numbers and dates are shown here.
    return ['number', 'date'].includes(type) ? 'tel' : type;
  });
}

import { FormControl, type ValidationErrors, type ValidatorFn, Validators } from '@angular/forms';
import { lengthLimit, mustBeTruthyValidatory, noWhitespaceValidator } from '@core/format/validators';
import type { BackendField } from '@core/records/backend';

/*
 * Rules of form fields that the back end describes: which fields are shown or required, their texts and their lengths.
 * Rules that no configuration can express, such as a check digit or a card's brand, are added by the form as `checks`.
 */

export interface FieldRule {
  kind?: 'text' | 'select' | 'checkbox';
  checks?: readonly ValidatorFn[];
  /**
   * Number of characters that the back end's length limits for this field don't count, such as the blanks in "12 / 27".
   */
  maskLength?: number;
  /** Returns the text whose length is checked, if it differs from the text that the field shows. */
  countedText?: (text: string, minLength: number) => string;
}

/**
 * Makes a field required, and shows it unless the back end hides it. It is meant for fields without which a form can't
 * be sent. `label` is used if the back end sends none.
 */
export function requiredField<Field extends BackendField>(field: Field | null | undefined, label: string): Field {
  const required: BackendField = {
    ...field,
    show: field?.show !== false,
    label: field?.label || label,
    validations: { ...field?.validations, required: true },
  };
  return required as Field;
}

/** Returns the validators of a field. A hidden field has none, so that it never keeps a form from being sent. */
export function validatorsOf(field: BackendField | null | undefined, rule: FieldRule = {}): ValidatorFn[] {
  if (!field?.show) return [];
  const isRequired = field.validations?.required === true;
  if (rule.kind === 'checkbox') return isRequired ? [mustBeTruthyValidatory] : [];
  if (rule.kind === 'select') return isRequired ? [Validators.required] : [];
  const min = lengthOf(field, 'minLength', rule);
  const max = lengthOf(field, 'maxLength', rule);
  const { countedText } = rule;
  const counted = (limit: ValidatorFn): ValidatorFn =>
    countedText ? ({ value }) => limit(new FormControl(countedText(value, min ?? 0))) : limit;
  return [
    ...(min ? [counted(Validators.minLength(min))] : []),
    ...(max ? [counted(Validators.maxLength(max))] : []),
    ...(isRequired ? [Validators.required, noWhitespaceValidator] : []),
    ...(rule.checks ?? []),
  ];
}

/**
 * Returns the shortest or longest length of the text in a field, including the characters that the back end doesn't
 * count (`maskLength`).
 */
export function lengthOf(
  field: BackendField | null | undefined,
  limit: 'minLength' | 'maxLength',
  { maskLength = 0 }: FieldRule = {},
): number | undefined {
  const length = lengthLimit(field?.validations?.[limit]);
  return length && length + maskLength;
}

/** Returns the message for a text that is too long or too short. */
export function lengthMessage(errors: ValidationErrors | null): string | undefined {
  const tooLong = errors?.['maxlength'];
  const error = tooLong ?? errors?.['minlength'];
  return (
    error && `El campo debe tener un número ${tooLong ? 'máximo' : 'mínimo'} de ${error.requiredLength} caracteres`
  );
}

/** Returns the message for an email address that is invalid, too long or too short. */
export function emailMessage(errors: ValidationErrors | null): string | undefined {
  return errors?.['inValidEmail'] ? 'El correo electrónico es invalido.' : lengthMessage(errors);
}

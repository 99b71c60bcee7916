import { FormControl, type ValidationErrors, type ValidatorFn, Validators } from '@angular/forms';
import { lengthLimit, mustBeTruthyValidatory, noWhitespaceValidator } from '@core/format/validators';
import type { BackendField } from '@core/records/backend';

/*
 * Forms whose fields the back end describes: which are shown, their texts, lengths, and whether they are required.
 * What no configuration can say (a check digit, a card's brand) the form adds as `checks`.
 */

export interface FieldRule {
  kind?: 'text' | 'select' | 'checkbox';
  checks?: readonly ValidatorFn[];
  /** Characters that the field's mask adds to what is typed: "12 / 27" has three more than "1227". */
  maskLength?: number;
  /** What the field's lengths count, where that isn't the text as it stands there. */
  counts?: (text: string, minLength: number) => string;
}

/** A field without which nothing can be sent. It is asked for unless it is hidden, however little is said of it. */
export function askedField<Field extends BackendField>(field: Field | null | undefined, label: string): Field {
  const asked: BackendField = {
    ...field,
    show: field?.show !== false,
    label: field?.label || label,
    validations: { ...field?.validations, required: true },
  };
  return asked as Field;
}

/** A field that isn't shown has no rules, so that it never keeps a form from being sent. */
export function validatorsOf(field: BackendField | null | undefined, rule: FieldRule = {}): ValidatorFn[] {
  if (!field?.show) return [];
  const isRequired = field.validations?.required === true;
  if (rule.kind === 'checkbox') return isRequired ? [mustBeTruthyValidatory] : [];
  if (rule.kind === 'select') return isRequired ? [Validators.required] : [];
  const min = lengthOf(field, 'minLength', rule);
  const max = lengthOf(field, 'maxLength', rule);
  const { counts } = rule;
  const counted = (limit: ValidatorFn): ValidatorFn =>
    counts ? ({ value }) => limit(new FormControl(counts(value, min ?? 0))) : limit;
  return [
    ...(min ? [counted(Validators.minLength(min))] : []),
    ...(max ? [counted(Validators.maxLength(max))] : []),
    ...(isRequired ? [Validators.required, noWhitespaceValidator] : []),
    ...(rule.checks ?? []),
  ];
}

/** As the typed text counts, with what its mask adds. */
export function lengthOf(
  field: BackendField | null | undefined,
  limit: 'minLength' | 'maxLength',
  { maskLength = 0 }: FieldRule = {},
): number | undefined {
  const length = lengthLimit(field?.validations?.[limit]);
  return length && length + maskLength;
}

/** What stands under a field whose text is too long or too short. */
export function lengthMessage(errors: ValidationErrors | null): string | undefined {
  const tooLong = errors?.['maxlength'];
  const error = tooLong ?? errors?.['minlength'];
  return (
    error && `El campo debe tener un número ${tooLong ? 'máximo' : 'mínimo'} de ${error.requiredLength} caracteres`
  );
}

/** The same for one that holds an address. */
export function emailMessage(errors: ValidationErrors | null): string | undefined {
  return errors?.['inValidEmail'] ? 'El correo electrónico es invalido.' : lengthMessage(errors);
}

import { type ValidatorFn, Validators } from '@angular/forms';
import type { FieldValidations } from '../records/backend';

export const noWhitespaceValidator: ValidatorFn = ({ value }) =>
  String(value ?? '').trim() ? null : { whitespace: true };

/**
 * Matches a valid e-mail address. Upper-case letters are accepted only before the first "." or "@", because the
 * identity back end expects this form.
 */
const email = /^[\w%+-]+(\.[a-z\d_-]+)*@[a-z\d-]+(\.[a-z\d-]+)*\.[a-z]{2,4}$/;

export const customEmailValidator: ValidatorFn = ({ value }) =>
  !value || email.test(value) ? null : { inValidEmail: true };

/**
 * Requires a password of at least 8 ASCII characters without spaces, among them an upper-case letter, a lower-case
 * letter, a digit and a symbol.
 */
export const passwordValidator: ValidatorFn = ({ value }) => {
  const text = String(value ?? '');
  const kinds = [/[A-Z]/, /[a-z]/, /\d/, /[^A-Za-z\d]/];
  return /^[!-~]{8,}$/.test(text) && kinds.every((kind) => kind.test(text)) ? null : { weakPassword: true };
};

export const passwordRule =
  'La contraseña debe tener al menos 8 caracteres y debe contener: mayúsculas, minúsculas, números y símbolos.';

/** Validator for check boxes that must be ticked. */
export const mustBeTruthyValidatory: ValidatorFn = ({ value }) => (value ? null : { required: true });

export function getFormValidatorsFromTemplateApi(validations: FieldValidations | null | undefined): ValidatorFn[] {
  const max = lengthLimit(validations?.maxLength);
  const min = lengthLimit(validations?.minLength);
  return [
    ...(validations?.required === true ? [Validators.required] : []),
    ...(max ? [Validators.maxLength(max)] : []),
    ...(min ? [Validators.minLength(min)] : []),
  ];
}

/**
 * Reads the length limit of a form field. Returns undefined if the limit is missing or 0, because the back end sends 0
 * for fields without a limit.
 */
export function lengthLimit(limit: number | string | null | undefined): number | undefined {
  const length = Number.parseInt(String(limit), 10);
  return length > 0 ? length : undefined;
}

/** Tells whether a pressed key is a digit. Number fields ignore all other keys. */
export function numberOnlyValidation(event: KeyboardEvent): boolean {
  return /^\d$/.test(event.key);
}

import { type ValidatorFn, Validators } from '@angular/forms';
import type { FieldValidations } from '../records/backend';

export const noWhitespaceValidator: ValidatorFn = ({ value }) =>
  String(value ?? '').trim() ? null : { whitespace: true };

/** Upper case is accepted before the first point only: the identity back end knows addresses in this form. */
const email = /^[\w%+-]+(\.[a-z\d_-]+)*@[a-z\d-]+(\.[a-z\d-]+)*\.[a-z]{2,4}$/;

export const customEmailValidator: ValidatorFn = ({ value }) =>
  !value || email.test(value) ? null : { inValidEmail: true };

/** At least 8 visible characters of the plain alphabet, each of its four kinds among them. */
export const passwordValidator: ValidatorFn = ({ value }) => {
  const text = String(value ?? '');
  const kinds = [/[A-Z]/, /[a-z]/, /\d/, /[^A-Za-z\d]/];
  return /^[!-~]{8,}$/.test(text) && kinds.every((kind) => kind.test(text)) ? null : { weakPassword: true };
};

/** The same in words. */
export const passwordRule =
  'La contraseña debe tener al menos 8 caracteres y debe contener: mayúsculas, minúsculas, números y símbolos.';

/** For check boxes that must be ticked. */
export const mustBeTruthyValidatory: ValidatorFn = ({ value }) => (value ? null : { required: true });

/** The validators of a form field that the back end describes. */
export function getFormValidatorsFromTemplateApi(validations: FieldValidations | null | undefined): ValidatorFn[] {
  const max = lengthLimit(validations?.maxLength);
  const min = lengthLimit(validations?.minLength);
  return [
    ...(validations?.required === true ? [Validators.required] : []),
    ...(max ? [Validators.maxLength(max)] : []),
    ...(min ? [Validators.minLength(min)] : []),
  ];
}

/** Nothing for an absent limit, and for 0, which the back end sends for none. */
export function lengthLimit(limit: number | string | null | undefined): number | undefined {
  const length = Number.parseInt(String(limit), 10);
  return length > 0 ? length : undefined;
}

/** For key handlers of number fields: lets digits through. */
export function numberOnlyValidation(event: KeyboardEvent): boolean {
  return /^\d$/.test(event.key);
}

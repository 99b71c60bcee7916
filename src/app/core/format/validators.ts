import { type ValidatorFn, Validators } from '@angular/forms';
import type { FieldValidations } from '../records/backend';

export const noWhitespaceValidator: ValidatorFn = ({ value }) =>
  String(value ?? '').trim() ? null : { whitespace: true };

/** Upper case is accepted before the first point only: the identity back end knows addresses in this form. */
const email = /^[\w%+-]+(\.[a-z\d_-]+)*@[a-z\d-]+(\.[a-z\d-]+)*\.[a-z]{2,4}$/;

export const customEmailValidator: ValidatorFn = ({ value }) =>
  !value || email.test(value) ? null : { inValidEmail: true };

/** For check boxes that must be ticked. */
export const mustBeTruthyValidatory: ValidatorFn = ({ value }) => (value ? null : { required: true });

/** The validators of a form field that the back end describes. */
export function getFormValidatorsFromTemplateApi(validations: FieldValidations | undefined): ValidatorFn[] {
  const length = (limit: number | string | null | undefined, validator: (length: number) => ValidatorFn) => {
    const whole = Number.parseInt(String(limit), 10);
    return Number.isNaN(whole) ? [] : [validator(whole)];
  };
  return [
    ...(validations?.required === true ? [Validators.required] : []),
    ...length(validations?.maxLength, Validators.maxLength),
    ...length(validations?.minLength, Validators.minLength),
  ];
}

/** For key handlers of number fields: lets digits through. */
export function numberOnlyValidation(event: KeyboardEvent): boolean {
  return /^\d$/.test(event.key);
}

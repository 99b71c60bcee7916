import type { ValidatorFn } from '@angular/forms';
import { isPhone } from '@core/accounts/phone-numbers';
import { customEmailValidator, getFormValidatorsFromTemplateApi } from '@core/format/validators';
import { type CountryCode, countryRules } from '@core/names/countries';
import type { FieldValidations } from '@core/records/backend';

export const userNameNeeded = 'Ingresa tu correo o tu teléfono para continuar.';

const phoneValidator =
  (country: CountryCode): ValidatorFn =>
  ({ value }) =>
    countryRules[country].writesZeroBeforePhone || !/^0\d/.test(value) ? null : { pattern: true };

/**
 * Returns the validators for a user name: the rules that the back end sends, and those for an e-mail address or a phone
 * number, depending on what was typed.
 */
export function userNameValidators(
  country: CountryCode,
  validations: FieldValidations | null | undefined,
): ValidatorFn[] {
  const phone = phoneValidator(country);
  return [
    ...getFormValidatorsFromTemplateApi(validations),
    (control) => (isPhone(control.value) ? phone(control) : customEmailValidator(control)),
  ];
}

import type { ValidatorFn } from '@angular/forms';
import { passwordValidator } from '@core/format/validators';
import type { SignUpForm } from '@core/records/cards';
import { validatorsOf } from '@shared/forms/configured-field';

/**
 * Texts and options of the form part that asks for a new password. Texts come from the back end or are translation
 * keys.
 */
export interface PasswordLayout {
  title?: string | null;
  /**
   * Labels of the two answers to the question whether to store the card or account. Without them, the user can't
   * choose.
   */
  choice?: { yes: string; no: string };
  /** Whether the card or account is stored, unless the user chooses otherwise. */
  storesMethod: boolean;
  information?: string | null;
  /** Whether the text `information` is followed by the phone number with which the user will sign in. */
  namesNumber?: boolean;
  password?: { label: string; placeholder: string; isRequired: boolean; validators: ValidatorFn[] };
}

/**
 * Returns the texts and options of the form part that asks for a new password when the user stores a new card. With
 * `isMandatory`, the user can't choose whether the card is stored, because later payments will charge it again.
 */
export function cardLayout(isMandatory: boolean): PasswordLayout {
  return {
    title: 'SETPASSWORD.TITLE',
    choice: isMandatory ? undefined : { yes: 'Si', no: 'No' },
    storesMethod: true,
    information: isMandatory ? 'SETPASSWORD.PHONE_NUMBER_MSG_AUTOPAYMENT' : 'SETPASSWORD.PHONE_NUMBER_MSG',
    namesNumber: true,
    password: {
      label: 'SETPASSWORD.PLACE_HOLDER_TEXT',
      placeholder: 'Contraseña',
      isRequired: true,
      validators: [passwordValidator],
    },
  };
}

export function configuredLayout({ title, information, password }: SignUpForm): PasswordLayout {
  const { yes, no, default: first, show } = title?.options ?? {};
  return {
    title: title?.show ? title.label : undefined,
    choice: show ? { yes: yes?.label ?? 'Si', no: no?.label ?? 'No' } : undefined,
    storesMethod: (first?.value || 'yes') === 'yes',
    information: information?.show ? information.label : undefined,
    password: password?.show
      ? {
          label: password.label || 'SETPASSWORD.PLACE_HOLDER_TEXT',
          placeholder: password.placeholder ?? '',
          isRequired: password.validations?.required === true,
          validators: validatorsOf(password, { checks: [unlessEmpty(passwordValidator)] }),
        }
      : undefined,
  };
}

const unlessEmpty =
  (check: ValidatorFn): ValidatorFn =>
  (control) =>
    control.value ? check(control) : null;

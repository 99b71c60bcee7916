import type { ValidatorFn } from '@angular/forms';
import { passwordValidator } from '@core/format/validators';
import type { SignUpForm } from '@core/records/cards';
import { validatorsOf } from '@shared/forms/configured-field';

/** What the block shows: texts are as the back end gives them, or keys. */
export interface PasswordLayout {
  title?: string | null;
  /** Without it there is nothing to choose. */
  choice?: { yes: string; no: string };
  /** What is chosen at first. */
  keeps: boolean;
  information?: string | null;
  /** The number that the user will sign in with ends the information. */
  namesNumber?: boolean;
  password?: { label: string; placeholder: string; isRequired: boolean; validators: ValidatorFn[] };
}

/** `isMandatory`: what is paid needs the card again, so that it is kept in any case. */
export function cardLayout(isMandatory: boolean): PasswordLayout {
  return {
    title: 'SETPASSWORD.TITLE',
    choice: isMandatory ? undefined : { yes: 'Si', no: 'No' },
    keeps: true,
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
    keeps: (first?.value || 'yes') === 'yes',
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

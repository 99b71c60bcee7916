import type { BackendAction, BackendField, BackendValue, ListOf } from './backend';

/** Texts and forms of the page that links a line or a home account. */
export interface AddServiceTemplate {
  config?: {
    title?: BackendValue<string> | null;
    description?: BackendValue<string> | null;
    actions?: { mobile?: LinkChoice | null; home?: LinkChoice | null; continue?: BackendAction | null } | null;
    /** Each entry has a form for linking a line and one for a home account. The app uses only the first entry. */
    forms?: ListOf<{ mobileForm?: LineForm | null; homeForm?: HomeForm | null }>;
    errors?: { generic?: { description?: string | null } | null } | null;
    confirmation?: LinkConfirmation | null;
  } | null;
}

export interface LinkChoice extends BackendAction {
  'selected-icon'?: string | null;
}

/** Fields for a phone number, which the forms for lines and for home accounts have in common. */
export interface LineForm {
  /** Field for the country of the line. The values of its options are dialling prefixes. */
  countryCode?: LinkField | null;
  msisdn?: LinkField | null;
}

/** Form that links a home account. The selected options of `service` and `idType` decide which fields it shows. */
export type HomeForm = LineForm & Partial<Record<'service' | 'idType' | HomeFieldName, LinkField | null>>;

export type HomeFieldName =
  'documentNumber' | 'billingAccount' | 'subscriberNumber' | 'birthdate' | 'expirationDate' | 'clientCode' | 'annex';

export interface LinkField extends BackendField {
  /** Hint below the form field. */
  description?: string | null;
  defaultValue?: string | number | null;
  options?: ListOf<LinkOption>;
}

export interface LinkOption {
  value?: string | number | null;
  label?: string | null;
  /** Names of the additional fields that the form shows if the user selects this option. */
  require?: ListOf<string>;
}

/** Texts of the step that asks for the one-time code sent to the line. */
export interface LinkConfirmation {
  optRequired?: {
    title?: string | null;
    description?: string | null;
    forms?: { otp?: BackendField | null } | null;
    actions?: { confirm?: BackendAction | null; requestOtp?: BackendAction | null } | null;
  } | null;
}

import type { BackendAction, BackendField, BackendValue, ListOf } from './backend';

/** The page that links a line or a home account, as the back end describes it for the user. */
export interface AddServiceTemplate {
  config?: {
    title?: BackendValue<string> | null;
    description?: BackendValue<string> | null;
    actions?: { mobile?: LinkChoice | null; home?: LinkChoice | null; continue?: BackendAction | null } | null;
    /** Only the first counts. */
    forms?: ListOf<{ mobileForm?: LineForm | null; homeForm?: HomeForm | null }>;
    errors?: { generic?: { description?: string | null } | null } | null;
    confirmation?: LinkConfirmation | null;
  } | null;
}

export interface LinkChoice extends BackendAction {
  'selected-icon'?: string | null;
}

/** What any form for a line needs. */
export interface LineForm {
  /** Its values are dialling prefixes. */
  countryCode?: LinkField | null;
  msisdn?: LinkField | null;
}

/** Which of the fields are asked for, the options of `service` and `idType` say. */
export type HomeForm = LineForm & Partial<Record<'service' | 'idType' | HomeFieldName, LinkField | null>>;

export type HomeFieldName =
  'documentNumber' | 'billingAccount' | 'subscriberNumber' | 'birthdate' | 'expirationDate' | 'clientCode' | 'annex';

export interface LinkField extends BackendField {
  /** Stands under the field. */
  description?: string | null;
  defaultValue?: string | number | null;
  options?: ListOf<LinkOption>;
}

export interface LinkOption {
  value?: string | number | null;
  label?: string | null;
  /** Names of the fields that this choice asks for. */
  require?: ListOf<string>;
}

/** What the step says in which a line's code is typed. */
export interface LinkConfirmation {
  optRequired?: {
    title?: string | null;
    description?: string | null;
    forms?: { otp?: BackendField | null } | null;
    actions?: { confirm?: BackendAction | null; requestOtp?: BackendAction | null } | null;
  } | null;
}

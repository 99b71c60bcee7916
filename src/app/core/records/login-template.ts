import type { BackendAction, FieldValidations } from './backend';

/** The methods, texts and rules of the sign-in pages. A missing level counts as not shown. */
export interface LoginTemplate {
  config?: {
    logo?: { show?: boolean; imageURL?: string };
    forms?: { secureLoginForm?: { user?: LoginField; password?: LoginField } }[];
    actions?: LoginActions;
  };
}

export interface LoginField {
  show?: boolean;
  label?: string;
  validations?: FieldValidations;
}

export interface LoginActions {
  authMethods?: { secure?: BackendAction; express?: BackendAction };
  secureLogin?: { label?: string; password?: BackendAction; magicLinkLogin?: BackendAction };
  login?: BackendAction;
  forgotPassword?: BackendAction;
  registration?: BackendAction;
  termsandconditions?: BackendAction;
}

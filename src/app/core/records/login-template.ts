import type { BackendAction, FieldValidations, ListOf } from './backend';

/**
 * Back end's description of the sign-in pages: sign-in methods, texts and validation rules. The pages don't show what
 * is missing here.
 */
export interface LoginTemplate {
  config?: {
    logo?: { show?: boolean | null; imageURL?: string | null } | null;
    forms?: ListOf<{
      secureLoginForm?: { user?: LoginField | null; password?: LoginField | null } | null;
      magicLinkLoginForm?: { user?: LoginField | null; captcha?: LoginField | null } | null;
    }>;
    /** Texts shown after a sign-in link was sent to a phone or to an e-mail address. */
    magicLinkConfirmation?: { Phone?: LinkSentTexts | null; email?: LinkSentTexts | null } | null;
    actions?: LoginActions | null;
  } | null;
}

export interface LoginField {
  show?: boolean | null;
  label?: string | null;
  placeholder?: string | null;
  validations?: FieldValidations | null;
}

export interface LinkSentTexts {
  title?: string | null;
  label?: string | null;
  icon?: string | null;
  description?: string | null;
}

export interface LoginActions {
  authMethods?: { secure?: BackendAction | null; express?: BackendAction | null } | null;
  secureLogin?: {
    label?: string | null;
    password?: BackendAction | null;
    magicLinkLogin?: BackendAction | null;
  } | null;
  login?: BackendAction | null;
  social?: { description?: string | null; google?: BackendAction | null; facebook?: BackendAction | null } | null;
  forgotPassword?: BackendAction | null;
  registration?: BackendAction | null;
  termsandconditions?: BackendAction | null;
}

import type { BackendField } from '@core/records/backend';
import type { PageTitles } from '@core/ui/page-titles';

/**
 * Describes how the page for typing a one-time code works for one purpose. Texts are translation keys or plain text.
 */
export interface CodeMode {
  pageTitle: keyof typeof PageTitles;
  title?: string | null;
  /** Text that says where the one-time code was sent. */
  sentTo?: string;
  field: BackendField;
  verifyLabel?: string | null;
  /** Button that requests a new code. Undefined if no new code can be requested. */
  resend?: {
    label?: string | null;
    link?: string | null;
    /** Phone number or user name. While `OtpLockService` locks it, no new code is sent to the user. */
    number: string;
    /** Asks the back end to send the user a new code. Rejects with a `CodeRefused` if that fails. */
    send: () => Promise<void>;
  };
  /**
   * Sends the typed code, completes the action that it confirms (such as a sign-in) and opens the next page. Rejects
   * with a `CodeRefused` if that fails.
   */
  verify: (code: string) => Promise<void>;
}

export class CodeRefused extends Error {
  constructor(
    /** Message that tells the user what failed, such as a wrong one-time code. It is a text or a translation key. */
    readonly text = 'MOBILE_VERIFICATION.ERROR',
    /** True if the page clears the input field, because the user has to type a one-time code again. */
    readonly emptiesField = false,
  ) {
    super(text);
  }
}

/** Default texts and input field of the page for typing a one-time code, used if the back end sends none. */
export const defaultTexts = {
  title: 'MOBILE_VERIFICATION.TITLE',
  field: {
    show: true,
    label: 'MOBILE_VERIFICATION.OTP_FIELD_LABEL',
    validations: { required: true, minLength: 6, maxLength: 6 },
  },
  verifyLabel: 'MOBILE_VERIFICATION.SUBMIT_BUTTON_LABEL',
} as const satisfies Partial<CodeMode>;

export const resendTexts = {
  label: 'MOBILE_VERIFICATION.RESEND_OTP_LABEL',
  link: 'MOBILE_VERIFICATION.RESEND_OTP',
} as const;

export const NOT_SENT = 'MOBILE_VERIFICATION.LOGIN_ERROR';

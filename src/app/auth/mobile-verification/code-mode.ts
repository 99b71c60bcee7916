import type { BackendField } from '@core/records/backend';
import type { PageTitles } from '@core/ui/page-titles';

/** How the code page works for one purpose. Texts are keys, or stand as they are. */
export interface CodeMode {
  pageTitle: keyof typeof PageTitles;
  title?: string | null;
  /** Where the code went. */
  sentTo?: string;
  field: BackendField;
  verifyLabel?: string | null;
  /** None where no other code can be asked for. */
  again?: {
    label?: string | null;
    link?: string | null;
    /** While the lock holds for it, no other code is sent. */
    number: string;
    /** Rejects with a CodeRefused. */
    send: () => Promise<void>;
  };
  /** Does what the code confirms, and leads on. Rejects with a CodeRefused. */
  verify: (code: string) => Promise<void>;
}

export class CodeRefused extends Error {
  constructor(
    /** A text or its key. */
    readonly text = 'MOBILE_VERIFICATION.ERROR',
    /** The code is typed anew. */
    readonly empties = false,
  ) {
    super(text);
  }
}

/** What the modes have in common whose texts are the app's own. */
export const ownTexts = {
  title: 'MOBILE_VERIFICATION.TITLE',
  field: {
    show: true,
    label: 'MOBILE_VERIFICATION.OTP_FIELD_LABEL',
    validations: { required: true, minLength: 6, maxLength: 6 },
  },
  verifyLabel: 'MOBILE_VERIFICATION.SUBMIT_BUTTON_LABEL',
} as const satisfies Partial<CodeMode>;

export const askAgainTexts = {
  label: 'MOBILE_VERIFICATION.RESEND_OTP_LABEL',
  link: 'MOBILE_VERIFICATION.RESEND_OTP',
} as const;

export const NOT_SENT = 'MOBILE_VERIFICATION.LOGIN_ERROR';

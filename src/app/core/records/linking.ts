import type { BackendAction, BackendField } from './backend';

/** Of the form that links a line: what the step says in which the code is typed. */
export interface LinkConfirmation {
  optRequired?: {
    title?: string | null;
    description?: string | null;
    forms?: { otp?: BackendField | null } | null;
    actions?: { confirm?: BackendAction | null; requestOtp?: BackendAction | null } | null;
  } | null;
}

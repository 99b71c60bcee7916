import type { BackendAction, BackendField, BackendValue } from './backend';

/** Ways to verify an identity document. */
export interface VerificationMethods {
  title?: BackendValue<string> | null;
  /** May contain HTML markup. */
  description?: string | null;
  actions?: { photoId?: BackendAction | null; securityQuestions?: BackendAction | null } | null;
}

export const questionNames = ['billingType', 'idType', 'invoiceId'] as const;
export type QuestionName = (typeof questionNames)[number];

/** Questions about the user's services that verify their identity document. */
export interface SecurityQuestions {
  title?: BackendValue<string> | null;
  forms?: (Partial<Record<QuestionName, BackendField | null>> & { description?: BackendValue<string> | null }) | null;
  actions?: { continue?: BackendAction | null } | null;
}

/**
 * Result in two different answers. In the one with the questions, true means that they can't be answered now; in the
 * one to the user's replies, that these are correct.
 */
export interface VerificationResult {
  result?: BackendValue<boolean> | null;
}

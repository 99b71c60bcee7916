import type { BackendAction, BackendField, BackendValue } from './backend';

/** Ways to verify an identity document. */
export interface VerificationMethods {
  title?: BackendValue<string> | null;
  /** Text above the buttons with which the user chooses how to verify the document. May contain HTML. */
  description?: string | null;
  actions?: { photoId?: BackendAction | null; securityQuestions?: BackendAction | null } | null;
}

export const questionNames = ['billingType', 'idType', 'invoiceId'] as const;
export type QuestionName = (typeof questionNames)[number];

/** Questions about the user's services. Correct answers prove that the identity document is the user's own. */
export interface SecurityQuestions {
  title?: BackendValue<string> | null;
  forms?: (Partial<Record<QuestionName, BackendField | null>> & { description?: BackendValue<string> | null }) | null;
  actions?: { continue?: BackendAction | null } | null;
}

/**
 * Result of two different requests. In the answer that contains the questions, true means that the user can't answer
 * them now. In the answer to the user's replies, true means that the replies are correct.
 */
export interface VerificationResult {
  result?: BackendValue<boolean> | null;
}

import type { BackendAction, BackendField, BackendValue } from './backend';

/** The ways in which an identity document can be verified. */
export interface VerificationMethods {
  title?: BackendValue<string> | null;
  /** May be markup. */
  description?: string | null;
  actions?: { photoId?: BackendAction | null; securityQuestions?: BackendAction | null } | null;
}

export const questionNames = ['billingType', 'idType', 'invoiceId'] as const;
export type QuestionName = (typeof questionNames)[number];

/** What a document's owner is asked about their services. */
export interface SecurityQuestions {
  title?: BackendValue<string> | null;
  forms?: (Partial<Record<QuestionName, BackendField | null>> & { description?: BackendValue<string> | null }) | null;
  actions?: { continue?: BackendAction | null } | null;
}

/** With the questions, true means that they can't be answered now; with the answers, that they are right. */
export interface VerificationResult {
  result?: BackendValue<boolean> | null;
}

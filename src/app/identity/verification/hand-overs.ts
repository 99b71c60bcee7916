/*
 * Typed hand-overs with which the method page passes the document, and any questions already read,
 * to the next page.
 */
import type { IdentificationDocument } from '@core/records/identity';
import type { SecurityQuestions } from '@core/records/verification';
import { HandOver } from '@core/ui/navigator.service';

export const questionsHandOver = new HandOver<{ document: IdentificationDocument; questions: SecurityQuestions }>();
export const preparationHandOver = new HandOver<{ document: IdentificationDocument }>();

import { linkDocument } from '../state/sign-in-flows';
import { addDocumentHandOver } from '../ui/hand-overs';
import type { HandOverData } from '../ui/navigator.service';

/**
 * Returns the data for the page that opens after a sign-in. Only the page that links an identity document needs any.
 */
export const handOverAfterSignIn = (page: string): HandOverData | undefined =>
  page === linkDocument ? addDocumentHandOver.of({ isEmptyState: false, showSkip: true }) : undefined;

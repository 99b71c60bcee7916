import { linkDocument } from '../state/sign-in-flows';
import { addDocumentHandOver } from '../ui/hand-overs';
import type { Parcel } from '../ui/navigator.service';

/** Creates the data that is handed to the page that opens after a sign-in. */
export const parcelAfterSignIn = (page: string): Parcel | undefined =>
  page === linkDocument ? addDocumentHandOver.of({ isEmptyState: false, showSkip: true }) : undefined;

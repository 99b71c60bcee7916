import { linkDocument } from '../state/sign-in-flows';
import { addDocumentHandOver } from '../ui/hand-overs';
import type { Parcel } from '../ui/navigator.service';

/** What the page that follows a sign-in is opened with. */
export const parcelAfterSignIn = (page: string): Parcel | undefined =>
  page === linkDocument ? addDocumentHandOver.of({ isEmptyState: false, showSkip: true }) : undefined;

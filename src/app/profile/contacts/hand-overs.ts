import { HandOver } from '@core/ui/navigator.service';
import type { CodeDestination } from '../profile-changes.service';
import type { ContactKind } from './contact-rules';

/** Contact that the next page verifies by a code. */
export const contactVerificationHandOver = new HandOver<{
  kind: ContactKind;
  /** Value as it was sent to the back end: a phone number has no dialling prefix. */
  value: string;
  /** True for an additional contact. False if the user will sign in with it, which requires a second code. */
  isOtherFlow: boolean;
  /**
   * Address to which the second code was sent. If it is set, the contact is already verified, and the page asks only
   * for the second code.
   */
  destination?: CodeDestination;
}>();

/** Message for the list of additional contacts. */
export const contactsHandOver = new HandOver<{ message: string }>();

import { HandOver } from '@core/ui/navigator.service';
import type { CodeDestination } from '../profile-changes.service';
import type { ContactKind } from './contact-rules';

/** Contact of the user that the next page verifies by a one-time code. */
export const contactVerificationHandOver = new HandOver<{
  kind: ContactKind;
  /** Phone number or e-mail address, as it was sent to the back end. A phone number has no dialling prefix. */
  value: string;
  /**
   * True for an additional contact. False if the contact becomes the phone number or e-mail address for signing in.
   * This change requires a second code.
   */
  isOtherFlow: boolean;
  /**
   * Phone number or e-mail address that has received the second code. Undefined if the page must first ask for the
   * first code, which verifies `value`.
   */
  destination?: CodeDestination;
}>();

/** Message that the list of additional contacts shows when it opens. */
export const contactsHandOver = new HandOver<{ message: string }>();

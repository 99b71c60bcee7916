import { HandOver } from '@core/ui/navigator.service';
import type { CodeDestination } from '../profile-changes.service';
import type { ContactKind } from './contact-rules';

/** What is to be proved by a code. */
export const contactVerificationHandOver = new HandOver<{
  kind: ContactKind;
  /** As it was sent: a phone without its dialling prefix. */
  value: string;
  /** Stays a further contact; else the user will sign in with it, which takes a second code. */
  isOtherFlow: boolean;
  /** Where the second code went, when the first isn't needed any more. */
  destination?: CodeDestination;
}>();

/** To the list of further contacts. */
export const contactsHandOver = new HandOver<{ message: string }>();

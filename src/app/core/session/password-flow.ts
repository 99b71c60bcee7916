import { pageNameOf } from '../names/page-name';
import { PaymentStepSuffixes } from '../names/payment-steps';
import { RouteNames } from '../names/routes';
import { heOtpPhone, isFromHeOTP } from '../storage/stored-keys';

const resetPages: readonly string[] = [RouteNames.resetPassword, RouteNames.resetPhonePassword];

/** Whether a page lets the user of a session without a password enter theirs, or replace it if they forgot it. */
export function entersPassword(url: string): boolean {
  const page = pageNameOf(url);
  return page.endsWith(`-${PaymentStepSuffixes.heLogin}`) || resetPages.includes(page);
}

/** The password is given, or given up: the sign-in pages are closed to this session again. */
export function endPasswordFlow(): void {
  isFromHeOTP.remove();
  heOtpPhone.remove();
}

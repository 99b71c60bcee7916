import { pageNameOf } from '../names/page-name';
import { PaymentStepSuffixes, paymentStepRoute } from '../names/payment-steps';
import { RouteNames, SignInPages } from '../names/routes';
import { heOtpPhone, isFromHeOTP } from '../storage/stored-keys';

const resetPages: readonly string[] = [RouteNames.resetPassword, RouteNames.resetPhonePassword];

/**
 * Returns true for the page that asks for the password of a user who signed in without it, and for the pages on which
 * they replace a forgotten password.
 */
export function entersPassword(url: string): boolean {
  const page = pageNameOf(url);
  return page.endsWith(`-${PaymentStepSuffixes.heLogin}`) || resetPages.includes(page);
}

/**
 * Records that a user who signed in without a password is about to enter or create one. Until they have done that, they
 * can open the sign-in pages although they are signed in.
 */
export function startPasswordFlow(): void {
  isFromHeOTP.set('true');
}

/**
 * Tells whether a signed-in user is entering or creating their password. The answer is the same in all browser tabs,
 * and after a reload.
 */
export function isInPasswordFlow(): boolean {
  return isFromHeOTP.get() === 'true';
}

/** Returns the page that asks for the password, from which the user can also request a new one. */
export const passwordPage = (): string =>
  isInPasswordFlow() ? `/${paymentStepRoute('factura', 'heLogin')}` : SignInPages.userName;

/**
 * Records that a signed-in user has entered or created their password, or has given up. The sign-in pages then no longer
 * open for them.
 */
export function endPasswordFlow(): void {
  isFromHeOTP.remove();
  heOtpPhone.remove();
}

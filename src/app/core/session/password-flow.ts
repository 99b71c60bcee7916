import { pageNameOf } from '../names/page-name';
import { PaymentStepSuffixes, paymentStepRoute } from '../names/payment-steps';
import { RouteNames, SignInPages } from '../names/routes';
import { heOtpPhone, isFromHeOTP } from '../storage/stored-keys';

const resetPages: readonly string[] = [RouteNames.resetPassword, RouteNames.resetPhonePassword];

/** Whether a page lets the user of a session without a password enter theirs, or replace it if they forgot it. */
export function entersPassword(url: string): boolean {
  const page = pageNameOf(url);
  return page.endsWith(`-${PaymentStepSuffixes.heLogin}`) || resetPages.includes(page);
}

/** The user of a session without a password is about to give one: until then the sign-in pages are open to them, too. */
export function startPasswordFlow(): void {
  isFromHeOTP.set('true');
}

/** Also in another of the browser's tabs, and after a reload. */
export function isInPasswordFlow(): boolean {
  return isFromHeOTP.get() === 'true';
}

/** Where a password is asked for, and with it the way to a new one. */
export const passwordPage = (): string =>
  isInPasswordFlow() ? `/${paymentStepRoute('factura', 'heLogin')}` : SignInPages.userName;

/** The password is given, or given up: the sign-in pages are closed to this session again. */
export function endPasswordFlow(): void {
  isFromHeOTP.remove();
  heOtpPhone.remove();
}

import { keepUntold, lockOf } from '../payment/untold-payments';
import { type UntoldPayment, untoldPayments, userUUID } from '../storage/stored-keys';

/** Milliseconds in which who was led away may want to go on with what is left to do here. */
const WAY_BACK = 60 * 60_000;
/** Milliseconds for which a payment is remembered that nobody decides. A bank has done so by then. */
const MEMORY = 3 * 24 * 60 * 60_000;

/** Some browsers don't tell which payments another tab still follows. */
export const knowsFollowed = (): boolean => (navigator as Partial<Navigator>).locks !== undefined;

/** Where an earlier version didn't say when it was, it begins to count now. */
const ageOf = ({ at = Date.now() }: UntoldPayment): number => Date.now() - at;

/** Those of the signed-in user that no tab will tell of any more. */
export async function leftPayments(): Promise<readonly UntoldPayment[]> {
  const user = userUUID.get();
  const { held = [] } = (await (navigator as Partial<Navigator>).locks?.query()) ?? {};
  const followed = held.map(({ name }) => name);
  return (untoldPayments.get() ?? []).filter(
    (payment) => payment.user === user && !followed.includes(lockOf(payment.id)),
  );
}

/** The way back to one that its customer has yet to confirm, once: where it can't be followed, its order is asked for. */
export async function wayBackToPayment(): Promise<string | undefined> {
  const payment = (await leftPayments()).findLast((left) => left.link && ageOf(left) < WAY_BACK);
  if (payment) keepUntold(payment.id, { ...payment, link: undefined });
  return payment?.link;
}

/** Its customer knows how it stands. Until it is decided it is kept, for a while. */
export function keepUnderWay(payment: UntoldPayment): void {
  keepUntold(payment.id, ageOf(payment) < MEMORY ? { ...payment, isKnownUnderWay: true } : undefined);
}

/** What was left by people who don't come back has an end, too. */
export function forgetOldPayments(): void {
  for (const payment of untoldPayments.get() ?? []) {
    if (payment.user === userUUID.get()) continue;
    if (!payment.at) keepUntold(payment.id, { ...payment, at: Date.now(), link: undefined });
    else if (ageOf(payment) > MEMORY) keepUntold(payment.id);
  }
}

import { type UntoldPayment, untoldPayments, userUUID } from '../storage/stored-keys';
import { keepUntold, lockOf } from '../payment/untold-payments';

/** Those of the signed-in user that no tab will tell of any more. */
export async function leftPayments(): Promise<readonly UntoldPayment[]> {
  const user = userUUID.get();
  const { held = [] } = (await (navigator as Partial<Navigator>).locks?.query()) ?? {};
  const followed = held.map(({ name }) => name);
  return (untoldPayments.get() ?? []).filter(
    (payment) => payment.user === user && !followed.includes(lockOf(payment.id)),
  );
}

/** The way back to one of them, once: where it can't be followed, the next start only tells of it. */
export async function wayBackToPayment(): Promise<string | undefined> {
  const payment = (await leftPayments()).find(({ link }) => link);
  if (payment) keepUntold(payment.id, { ...payment, link: undefined });
  return payment?.link;
}

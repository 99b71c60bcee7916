import { generateUUId } from '../state/uuid';
import { type UntoldPayment, untoldPayments, userUUID } from '../storage/stored-keys';

/*
 * Money may have moved, and the customer hasn't been told how that ended. The tab that will tell it holds a lock. Once
 * no tab does, because the page was loaded anew, closed or left for a bank's, the payment is left: see left-payments.ts.
 */

export const lockOf = (id: string) => `kelda-payment-${id}`;

/** From now on, until what it gives is called: the customer knows, or nothing was paid. */
export function untilTold({ id = generateUUId(), ...more }: Partial<Omit<UntoldPayment, 'user'>> = {}): () => void {
  const user = userUUID.get() ?? '';
  keepUntold(id, { ...more, id, user });
  let unlock: () => void = () => undefined;
  const told = new Promise<void>((resolve) => (unlock = resolve));
  // Browsers without locks have another tab tell it, too.
  void (navigator as Partial<Navigator>).locks?.request(lockOf(id), () => told);
  return () => {
    unlock();
    // Who has been signed out meanwhile hears of it when they are back.
    if (userUUID.get() === user) keepUntold(id);
  };
}

/** In place of what was kept of it. Without a record it is told. */
export function keepUntold(id: string, payment?: UntoldPayment): void {
  const others = (untoldPayments.get() ?? []).filter((other) => other.id !== id);
  const payments = payment ? [...others, payment] : others;
  untoldPayments.set(payments.length ? payments : undefined);
}

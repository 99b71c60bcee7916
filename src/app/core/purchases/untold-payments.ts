import type { PendingActions } from '../records/orders';
import { generateUUId } from '../session/uuid';
import { untoldPayments, userUUID } from '../storage/stored-keys';

/*
 * Money may have moved, and the customer hasn't been told how that ended. The tab that will tell it holds a lock. Once
 * no tab does, because the page was loaded anew, closed or left for a bank's, the payment is left: the customer hears
 * of it at the next start, or the next sign-in.
 */

export interface UntoldPayment {
  /** Of its order, where it has one. */
  readonly id: string;
  readonly user: string;
  /** The way back to it, where that asks nothing that could end the order. */
  readonly link?: string;
  /** The customer accepts it in another app, and confirms it here. */
  readonly actions?: PendingActions;
  /** The other line that gets it. */
  readonly thirdPartyNumber?: string;
}

const lockOf = (id: string) => `kelda-payment-${id}`;
const locks = (navigator as Partial<Navigator>).locks;
const ownIds = new Set<string>();

/** From now on, until what it gives is called: the customer knows, or nothing was paid. */
export function untilTold({ id = generateUUId(), ...more }: Partial<Omit<UntoldPayment, 'user'>> = {}): () => void {
  const user = userUUID.get() ?? '';
  change((others) => [...others, { ...more, id, user }], id);
  ownIds.add(id);
  let unlock: () => void = () => undefined;
  const isTold = new Promise<void>((resolve) => (unlock = resolve));
  locks?.request(lockOf(id), () => isTold).catch(() => undefined);
  return () => {
    ownIds.delete(id);
    unlock();
    // Who has been signed out meanwhile hears of it when they are back.
    if (userUUID.get() === user) change((others) => others, id);
  };
}

/** Those of the signed-in user that no tab will tell of. */
export async function leftPayments(): Promise<readonly UntoldPayment[]> {
  const user = userUUID.get();
  const untold = (untoldPayments.get() ?? []).filter((payment) => payment.user === user);
  if (!untold.length) return [];
  const { held = [] } = (await locks?.query()) ?? {};
  return untold.filter(({ id }) => !ownIds.has(id) && !held.some(({ name }) => name === lockOf(id)));
}

/** The way back to one of them, once: where it can't be followed, the next start only tells of it. */
export async function wayBackToPayment(): Promise<string | undefined> {
  const payment = (await leftPayments()).find(({ link }) => link);
  if (payment) change((others) => [...others, { ...payment, link: undefined }], payment.id);
  return payment?.link;
}

/** They are told now. */
export function forgetPayments(payments: readonly UntoldPayment[]): void {
  for (const { id } of payments) change((others) => others, id);
}

function change(of: (others: readonly UntoldPayment[]) => readonly UntoldPayment[], id: string): void {
  const payments = of((untoldPayments.get() ?? []).filter((payment) => payment.id !== id));
  untoldPayments.set(payments.length ? payments : undefined);
}

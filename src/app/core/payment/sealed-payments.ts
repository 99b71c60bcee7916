import { importKey, seal, unseal } from '../storage/sealing';
import { type UntoldPayment, untoldPayments } from '../storage/stored-keys';
import { keepUntold, untoldPayment } from './untold-payments';

/*
 * Payments whose customer has yet to be told outlive a sign-out. Whoever has the device next finds no line and no
 * account in them: they are sealed with the customer's id, which comes back with the next sign-in.
 */

/** At the end of a session. Another tab may note a payment, or tell its end, while one is being sealed. */
export async function sealPayments(): Promise<void> {
  for (const open of untoldPayments.get()?.filter((payment) => !payment.sealed) ?? []) {
    const payment = await sealed(open);
    if (JSON.stringify(untoldPayment(open.id)) === JSON.stringify(open)) keepUntold(open.id, payment);
  }
}

/** At a sign-in. */
export async function unsealPayments(user = ''): Promise<void> {
  const left = untoldPayments.get()?.filter((payment) => payment.sealed);
  if (!left?.length) return;
  const key = await keyOf(user);
  for (const { id, sealed = '' } of left) {
    const text = await unseal(sealed, key).catch(() => undefined);
    if (text) keepUntold(id, JSON.parse(text));
  }
}

async function sealed(payment: UntoldPayment): Promise<UntoldPayment> {
  const { id, user, at = Date.now(), method } = payment;
  return { id, user: '', at, method, sealed: await seal(JSON.stringify(payment), await keyOf(user)) };
}

const keyOf = async (user: string): Promise<CryptoKey> =>
  importKey(new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(user))));

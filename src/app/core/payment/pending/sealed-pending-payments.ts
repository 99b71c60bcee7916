import { importKey, seal, unseal } from '../../storage/sealing';
import { type PendingPayment, pendingPayments } from '../../storage/stored-keys';
import { setPendingPayment, pendingPayment } from './pending-records';

/*
 * Encrypts the records of pending payments during a sign-out, because they stay on the device. The key is made from the
 * user's id, which is known again after the next sign-in. Other users of the device can't read any line or account in
 * the records.
 */

/**
 * Encrypts the records of all pending payments at the end of a session. Records that another browser tab changes
 * meanwhile stay as they are.
 */
export async function sealPendingPayments(): Promise<void> {
  for (const open of pendingPayments.get()?.filter((payment) => !payment.sealed) ?? []) {
    const payment = await sealed(open);
    if (JSON.stringify(pendingPayment(open.id)) === JSON.stringify(open)) setPendingPayment(open.id, payment);
  }
}

/** Decrypts the pending payments of the user who signs in. */
export async function unsealPendingPayments(user = ''): Promise<void> {
  const left = pendingPayments.get()?.filter((payment) => payment.sealed);
  if (!left?.length) return;
  const key = await keyOf(user);
  for (const { id, sealed = '' } of left) {
    const text = await unseal(sealed, key).catch(() => undefined);
    if (text) setPendingPayment(id, JSON.parse(text));
  }
}

async function sealed(payment: PendingPayment): Promise<PendingPayment> {
  const { id, user, at = Date.now(), method } = payment;
  return { id, user: '', state: 'unknown', at, method, sealed: await seal(JSON.stringify(payment), await keyOf(user)) };
}

const keyOf = async (user: string): Promise<CryptoKey> =>
  importKey(new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(user))));

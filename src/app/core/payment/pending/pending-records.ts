import { signal } from '@angular/core';
import type { PaymentMethodCode } from '../../names/payments';
import { backEndTime } from '../../storage/back-end-time';
import { copiedPayments, copyPayment, dropCopy } from '../../storage/payment-database';
import {
  type PendingPayment,
  asyncWompiApiData,
  paymentTypeForDeeplink,
  pendingPayments,
  userUUID,
} from '../../storage/stored-keys';

/*
 * Reads and writes the records of pending payments. The start of the app needs this file, so it has to stay small.
 * `pending-payments.ts` follows payments, and `pending-rules.ts` has the rules that depend on the payment method.
 */

/**
 * Maximum age, in milliseconds, of an unconfirmed payment that the app opens again when it starts, so that the customer
 * can confirm it.
 */
const LINK_LIFETIME = 60 * 60_000;

export const lockOf = (id: string) => `kelda-payment-${id}`;
/** Lock that the card processor's window holds while it is open (see `public/public/bancard.js`). */
export const cardWindowLock = 'kelda-card-window';

/**
 * Signal that changes whenever the record of a pending payment changes. `PaymentOutcomeService` also updates it for
 * changes in other browser tabs.
 */
export const pendingChanges = signal(0);
export const notePendingChange = (): void => pendingChanges.update((count) => count + 1);

export function pendingPayment(id: string): PendingPayment | undefined {
  return pendingPayments.get()?.find((payment) => payment.id === id);
}

/** Replaces the stored record of a payment, or deletes it if `payment` is missing. */
export function setPendingPayment(id: string, payment?: PendingPayment): void {
  const others = (pendingPayments.get() ?? []).filter((other) => other.id !== id);
  const payments = payment ? [...others, payment] : others;
  pendingPayments.set(payments.length ? payments : undefined);
  copyPayment(id, payment);
  notePendingChange();
}

/** Restores the records that the browser lost when the phone ended the app. Call it at the start. */
export async function restorePendingPayments(): Promise<void> {
  for (const [id, copy] of await copiedPayments()) {
    const stored = pendingPayment(id);
    if (!copy && !stored) dropCopy(id);
    else if (JSON.stringify(copy ?? undefined) !== JSON.stringify(stored)) setPendingPayment(id, copy ?? undefined);
  }
}

/** Milliseconds after which a browser has released a lock, even if it doesn't say so. */
const UNLOCK_LIMIT = 300;

let unlocking: Promise<unknown> | undefined;

/** Notes that this browser tab gives up the lock of a payment. `lock` resolves once the browser has released it. */
export function noteUnlocking(lock: Promise<unknown> | undefined): void {
  const limit = new Promise((resolve) => setTimeout(resolve, UNLOCK_LIMIT));
  // Some browsers reject the lock's promise after another window has opened. The lock is released all the same.
  unlocking = lock && Promise.race([lock.catch(() => undefined), limit]);
}

/** Returns the user's pending payments whose outcome no browser tab will show. */
export async function unwatchedPayments(): Promise<readonly PendingPayment[]> {
  await unlocking;
  const user = userUUID.get();
  const locks = await heldLocks();
  return (pendingPayments.get() ?? []).filter(
    (payment) => payment.user === user && !locks.includes(lockOf(payment.id)),
  );
}

/** Returns the names of the locks that browser tabs and windows of the app hold. */
export async function heldLocks(): Promise<readonly (string | undefined)[]> {
  const { held = [] } = (await (navigator as Partial<Navigator>).locks?.query()) ?? {};
  return held.map(({ name }) => name);
}

/** Whether the browser has locks, by which a browser tab knows which payments other tabs watch. */
export const canSeeOtherTabs = (): boolean => (navigator as Partial<Navigator>).locks !== undefined;

/** Returns the link to a payment that the customer still has to confirm. Each link is returned only once. */
export async function takePaymentLink(): Promise<string | undefined> {
  const payment = (await unwatchedPayments()).findLast((left) => left.link && ageOf(left) < LINK_LIFETIME);
  if (payment) setPendingPayment(payment.id, { ...payment, link: undefined });
  return payment?.link;
}

export const ageOf = ({ at = backEndTime() }: PendingPayment): number => backEndTime() - at;

/**
 * Returns the payment method of an order whose return link doesn't name it. Orders of earlier app versions have no
 * record, so the method that was used last in this browser is returned. If the link names no order either, returns
 * "Async_Wompi" while the customer is storing a bank account at the payment processor Wompi.
 */
export function methodOfOrder(orderId: string): PaymentMethodCode | undefined {
  if (!orderId && asyncWompiApiData.get()) return 'Async_Wompi';
  return pendingPayment(orderId)?.method ?? paymentTypeForDeeplink.get();
}

import { type UseStore, createStore, del, entries, set } from 'idb-keyval';
import type { PendingPayment } from './stored-keys';

/*
 * Copy of the pending payments in the browser's database. Browsers write localStorage to the disk some seconds late, so
 * that a phone that ends the app loses what was stored last. The database keeps it.
 */

/** Milliseconds that the app waits for the database. Afterwards it does without. */
const PATIENCE = 1000;

let database: UseStore | undefined;
let writing: Promise<void> | undefined;

/**
 * Runs work with the database. Resolves with undefined if there is none, or if it fails or doesn't answer, as in the
 * private windows of some browsers.
 */
async function attempt<T>(work: (store: UseStore) => Promise<T>): Promise<T | undefined> {
  const giveUp = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE));
  try {
    return await Promise.race([work((database ??= createStore('kelda-payments', 'payments'))), giveUp]);
  } catch {
    return undefined;
  }
}

function hasDatabase(): boolean {
  try {
    return typeof indexedDB !== 'undefined';
  } catch {
    // Browsers that forbid storage throw at each access.
    return false;
  }
}

/**
 * Copies the record of a payment. If the record was deleted, `null` takes its place until `dropCopy` is called, because
 * localStorage may still contain the record after a restart.
 */
export function copyPayment(id: string, payment: PendingPayment | undefined): void {
  if (!hasDatabase()) return;
  const copy = Promise.all([writing, attempt((store) => set(id, payment ?? null, store))]).then(() => {
    if (writing === copy) writing = undefined;
  });
  writing = copy;
}

export const dropCopy = (id: string): void => void attempt((store) => del(id, store));

/** Resolves once all copies are on the disk. Returns undefined if there is nothing to wait for. */
export const paymentsOnDisk = (): Promise<void> | undefined => writing;

/** Returns the copied records by their ids. */
export async function copiedPayments(): Promise<ReadonlyMap<string, PendingPayment | null>> {
  const copies = hasDatabase() ? await attempt((store) => entries<string, PendingPayment | null>(store)) : [];
  return new Map(copies);
}

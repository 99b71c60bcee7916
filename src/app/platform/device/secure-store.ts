import { SecureStorage } from '@aparajita/capacitor-secure-storage';
import { SecureStore } from '../secure-store';
import { isBuiltIn, soon } from './answers';

/** Milliseconds. Slow phones need some for their first key. */
const PATIENCE = 10_000;

/** The keystore of some devices gets stuck. Nobody waits for it a second time. */
let isStuck = false;

async function ask<T>(call: () => Promise<T>): Promise<T> {
  const answer = isStuck
    ? undefined
    : await soon(
        call().then((value) => ({ value })),
        PATIENCE,
      );
  isStuck = !answer;
  if (!answer) throw new Error('The keystore is stuck');
  return answer.value;
}

export const secureStore: SecureStore = {
  available: isBuiltIn('SecureStorage'),
  get: async (key) => ((await ask(() => SecureStorage.get(key))) as string | null) ?? undefined,
  set: (key, value) => ask(() => SecureStorage.set(key, value)),
  remove: async (key) => {
    await ask(() => SecureStorage.remove(key));
  },
};

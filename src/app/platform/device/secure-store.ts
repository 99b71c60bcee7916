import { SecureStorage } from '@aparajita/capacitor-secure-storage';
import { SecureStore } from '../secure-store';
import { answerOrUndefined, isBuiltIn } from './answers';

/**
 * Longest time to wait for the keystore, in milliseconds. Slow phones take several seconds to create their first key.
 */
const LONGEST_WAIT = 10_000;

/** True once the keystore has failed to answer, as happens on some devices. Later calls then fail at once. */
let isStuck = false;

async function ask<T>(call: () => Promise<T>): Promise<T> {
  const answer = isStuck
    ? undefined
    : await answerOrUndefined(
        call().then((value) => ({ value })),
        LONGEST_WAIT,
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

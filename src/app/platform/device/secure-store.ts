import { SecureStorage } from '@aparajita/capacitor-secure-storage';
import { SecureStore } from '../secure-store';

export const secureStore: SecureStore = {
  available: true,
  get: async (key) => ((await SecureStorage.get(key)) as string | null) ?? undefined,
  set: (key, value) => SecureStorage.set(key, value),
  remove: async (key) => {
    await SecureStorage.remove(key);
  },
};

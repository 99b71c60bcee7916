import type { SecureStore } from '../secure-store';

const prefix = 'simulated-secure-store/';

/** Outlives a reload, as a keychain does; a session database keeps it apart from the app's own storage. */
export const secureStore: SecureStore = {
  available: true,
  get: async (key) => sessionStorage.getItem(prefix + key) ?? undefined,
  set: async (key, value) => sessionStorage.setItem(prefix + key, value),
  remove: async (key) => sessionStorage.removeItem(prefix + key),
};

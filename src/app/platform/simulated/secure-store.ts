import type { SecureStore } from '../secure-store';

const prefix = 'simulated-secure-store/';

/** Simulated keychain. It is kept in `sessionStorage`, so that it survives a reload. */
export const secureStore: SecureStore = {
  available: true,
  get: async (key) => sessionStorage.getItem(prefix + key) ?? undefined,
  set: async (key, value) => sessionStorage.setItem(prefix + key, value),
  remove: async (key) => sessionStorage.removeItem(prefix + key),
};

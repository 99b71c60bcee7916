import type { ICache } from '@auth0/auth0-spa-js';

/** Lets Auth0's client keep its tokens in memory, where the app takes them from. */
export const memoryCache = (kept: Map<string, unknown>): ICache => ({
  get: <T>(key: string) => kept.get(key) as T | undefined,
  set: (key, entry) => void kept.set(key, entry),
  remove: (key) => void kept.delete(key),
  allKeys: () => [...kept.keys()],
});

import type { ICache } from '@auth0/auth0-spa-js';

/**
 * Creates a cache in which Auth0's client keeps its tokens. The cache is the map `kept`, from which the app reads them.
 */
export const memoryCache = (entries: Map<string, unknown>): ICache => ({
  get: <T>(key: string) => entries.get(key) as T | undefined,
  set: (key, entry) => void entries.set(key, entry),
  remove: (key) => void entries.delete(key),
  allKeys: () => [...entries.keys()],
});

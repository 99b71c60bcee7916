/** Store of the device for secrets (keychain or keystore). The web build has none. */
export abstract class SecureStore {
  abstract readonly available: boolean;
  abstract get(key: string): Promise<string | undefined>;
  abstract set(key: string, value: string): Promise<void>;
  abstract remove(key: string): Promise<void>;
}

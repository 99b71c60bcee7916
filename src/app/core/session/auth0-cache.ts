import type { ICache, LocalStorageCache } from '@auth0/auth0-spa-js';
import type { EncryptionService } from '../storage/encryption.service';

/** Auth0's own store in the browser, with its tokens kept as the session's others are: encrypted. */
export class Auth0Cache implements ICache {
  private isSessionOver = false;

  constructor(
    private readonly store: LocalStorageCache,
    private readonly encryption: EncryptionService,
  ) {}

  /** What can't be decrypted counts as never stored, so that the user signs in anew. */
  async get<T>(key: string): Promise<T | undefined> {
    const entry = await this.store.get<T | string>(key);
    // Earlier versions of the app kept it in the clear. Its next renewal encrypts it.
    if (typeof entry !== 'string') return entry;
    const text = await this.encryption.decrypt(entry);
    return text ? JSON.parse(text) : undefined;
  }

  async set<T>(key: string, entry: T): Promise<void> {
    const sealed = await this.encryption.encrypt(JSON.stringify(entry));
    if (!this.isSessionOver) this.store.set(key, sealed);
  }

  remove(key: string): void {
    this.store.remove(key);
  }

  allKeys(): string[] {
    return this.store.allKeys();
  }

  /** From now on nothing is stored: a renewal may still be answered. */
  close(): void {
    this.isSessionOver = true;
  }
}

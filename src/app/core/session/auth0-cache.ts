import type { ICache } from '@auth0/auth0-spa-js';
import type { EncryptionService } from '../storage/encryption.service';
import { storedKeys, storedRecord } from '../storage/stored-value';

/** Of the keys that Auth0's web client makes. */
const prefix = '@@auth0spajs@@';

/** What Auth0's web client keeps, stored as the session's other tokens are: encrypted. */
export class Auth0Cache implements ICache {
  private isSessionOver = false;

  constructor(private readonly encryption: EncryptionService) {}

  /** What can't be decrypted counts as never stored, so that the user signs in anew. */
  async get<T>(key: string): Promise<T | undefined> {
    const entry = storedRecord<T | string>(key).get();
    // Earlier versions of the app kept it in the clear. Its next renewal encrypts it.
    if (typeof entry !== 'string') return entry;
    const text = await this.encryption.decrypt(entry);
    return text ? JSON.parse(text) : undefined;
  }

  async set<T>(key: string, entry: T): Promise<void> {
    const sealed = await this.encryption.encrypt(JSON.stringify(entry));
    if (!this.isSessionOver) storedRecord<string>(key).set(sealed);
  }

  remove(key: string): void {
    storedRecord(key).remove();
  }

  allKeys(): string[] {
    return storedKeys().filter((key) => key.startsWith(prefix));
  }

  /** From now on nothing is stored: a renewal may still be answered. */
  close(): void {
    this.isSessionOver = true;
  }
}

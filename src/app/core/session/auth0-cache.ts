import type { ICache } from '@auth0/auth0-spa-js';
import type { EncryptionService } from '../storage/encryption.service';
import { storedKeys, storedRecord } from '../storage/stored-value';

/** Prefix of the keys that Auth0's web client creates. */
const prefix = '@@auth0spajs@@';

/** Storage of Auth0's web client. Its entries are encrypted, like the session's other tokens. */
export class Auth0Cache implements ICache {
  private isSessionOver = false;

  constructor(private readonly encryption: EncryptionService) {}

  /** Returns an entry. An entry that can't be decrypted counts as not stored, so that the user signs in again. */
  async get<T>(key: string): Promise<T | undefined> {
    const entry = storedRecord<T | string>(key).get();
    // Earlier versions of the app stored entries without encryption. The next renewal encrypts them.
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

  /**
   * Makes `set` ignore all further entries, because the answer to a renewal may arrive after the session has ended, and
   * its tokens must not be stored then.
   */
  close(): void {
    this.isSessionOver = true;
  }
}

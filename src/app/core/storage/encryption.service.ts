import { Injectable, inject } from '@angular/core';
import { KeyValueStore } from '@platform/key-value-store';
import { SecureStore } from '@platform/secure-store';
import { fromBase64Url, toBase64Url } from './base64url';
import { importKey, seal, unseal } from './sealing';

/**
 * Prefix that distinguishes encrypted texts from the unencrypted tokens of older sessions. It contains no ".", because
 * tokens consist of parts that are separated by dots.
 */
const mark = 'sealed~';
const keyName = 'encryptionKey';

/**
 * Encrypts the session's tokens for storage. The key is random and lives until the session ends. Devices keep it in the
 * secure store. The web, and devices whose secure store fails, keep it as a key that scripts can use but not read. The
 * key is read at each use, since another browser tab may have replaced it.
 */
@Injectable({ providedIn: 'root' })
export class EncryptionService {
  private readonly deviceStore = available(inject(SecureStore));
  private readonly store = inject(KeyValueStore);

  /** Key for browsers that refuse to store keys in private windows. It lives as long as the page. */
  private unsavedKey?: CryptoKey;
  private generating?: Promise<CryptoKey>;

  /** Encrypts a text. A text that is already encrypted is returned as it is. */
  async encrypt(text: string): Promise<string> {
    if (text.startsWith(mark)) return text;
    return mark + (await seal(text, await this.generateEncryptionKey()));
  }

  /**
   * Decrypts a text. A text that isn't encrypted is returned as it is. The result is empty if the text was encrypted
   * with another key.
   */
  async decrypt(text: string | undefined): Promise<string> {
    if (!text?.startsWith(mark)) return text ?? '';
    try {
      const key = await this.getKey();
      return key ? await unseal(text.slice(mark.length), key) : '';
    } catch {
      return '';
    }
  }

  /** Returns the session's key, and creates it if there is none. Simultaneous calls get the same key. */
  generateEncryptionKey(): Promise<CryptoKey> {
    this.generating ??= this.getKey()
      .then((key) => key ?? this.makeKey())
      .finally(() => (this.generating = undefined));
    return this.generating;
  }

  /** Deletes the key, so that nothing encrypted with it can be read any more. */
  async logout(): Promise<void> {
    this.unsavedKey = undefined;
    await Promise.all([this.deviceStore?.remove(keyName), this.store.remove(keyName)]);
  }

  private async getKey(): Promise<CryptoKey | undefined> {
    const ofDevice = await this.deviceKey().catch(() => undefined);
    const kept = ofDevice ?? (await this.store.get(keyName).catch(() => undefined));
    return (kept as CryptoKey | null | undefined) ?? this.unsavedKey;
  }

  private async deviceKey(): Promise<CryptoKey | undefined> {
    const text = await this.deviceStore?.get(keyName);
    return text ? importKey(fromBase64Url(text)) : undefined;
  }

  private async makeKey(): Promise<CryptoKey> {
    const bytes = crypto.getRandomValues(new Uint8Array(32));
    const key = await importKey(bytes);
    const keptByDevice = this.deviceStore?.set(keyName, toBase64Url(bytes)) ?? Promise.reject();
    await keptByDevice.catch(() => this.store.set(keyName, key)).catch(() => (this.unsavedKey = key));
    return key;
  }
}

const available = (store: SecureStore) => (store.available ? store : undefined);

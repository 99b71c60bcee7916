import { Injectable, inject } from '@angular/core';
import { KeyValueStore } from '@platform/key-value-store';
import { SecureStore } from '@platform/secure-store';
import { fromBase64Url, toBase64Url } from './base64url';
import { importKey, seal, unseal } from './sealing';

/** Tells cipher text from the clear tokens of older sessions. Without ".", which parts a token. */
const mark = 'sealed~';
const keyName = 'encryptionKey';

/**
 * Keeps the session's tokens unreadable where they are stored.
 * The key is random and lives until the session ends: on devices in the secure store, on the web, and where that store
 * fails, as a key that scripts can use but not read. It is read at each use, since another tab may have replaced it.
 */
@Injectable({ providedIn: 'root' })
export class EncryptionService {
  private readonly deviceStore = available(inject(SecureStore));
  private readonly store = inject(KeyValueStore);

  /** Some browsers refuse to store keys in private windows: the key then lives as long as the page. */
  private unsavedKey?: CryptoKey;
  private generating?: Promise<CryptoKey>;

  /** Gives back a text that is encrypted already as it is. */
  async encrypt(text: string): Promise<string> {
    if (text.startsWith(mark)) return text;
    return mark + (await seal(text, await this.generateEncryptionKey()));
  }

  /** Gives back a clear text as it is, and the empty text for what the session's key doesn't open. */
  async decrypt(text: string | undefined): Promise<string> {
    if (!text?.startsWith(mark)) return text ?? '';
    try {
      const key = await this.getKey();
      return key ? await unseal(text.slice(mark.length), key) : '';
    } catch {
      return '';
    }
  }

  /** The session's key, made when there is none. Two first uses at once make one key. */
  generateEncryptionKey(): Promise<CryptoKey> {
    this.generating ??= this.getKey()
      .then((key) => key ?? this.makeKey())
      .finally(() => (this.generating = undefined));
    return this.generating;
  }

  /** Forgets the key; what it encrypted is lost. */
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

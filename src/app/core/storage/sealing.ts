/*
 * Seals texts with AES-GCM into one base64url text, the IV followed by the ciphertext, which
 * `unseal` splits at `ivLength`.
 */
import { fromBase64Url, toBase64Url } from './base64url';

const ivLength = 12;

export function importKey(bytes: Uint8Array<ArrayBuffer>): Promise<CryptoKey> {
  // `false` makes the key non-extractable: it encrypts and decrypts, but its bytes can't be
  // exported.
  return crypto.subtle.importKey('raw', bytes, 'AES-GCM', false, ['encrypt', 'decrypt']);
}

export async function seal(text: string, key: CryptoKey): Promise<string> {
  // AES-GCM needs a new IV for each text under the same key.
  const iv = crypto.getRandomValues(new Uint8Array(ivLength));
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text));
  return toBase64Url(new Uint8Array([...iv, ...new Uint8Array(sealed)]));
}

/** Decrypts a text. Rejects if it was encrypted with another key. */
export async function unseal(text: string, key: CryptoKey): Promise<string> {
  const bytes = fromBase64Url(text);
  const iv = bytes.subarray(0, ivLength);
  const opened = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes.subarray(ivLength));
  return new TextDecoder().decode(opened);
}

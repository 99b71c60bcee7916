import { generateKeyPairSync, type KeyPairKeyObjectResult } from 'node:crypto';
import forge from 'node-forge';
import { refuse } from '../http/endpoints';

const secrets = ['cvv', 'numberCard', 'numcard', 'creditCardNumber'];

/**
 * Key pair that all sandboxes of the process share. It is created at its first use: that takes as long as loading a
 * page, and most tests never need it.
 */
let pair: KeyPairKeyObjectResult | undefined;

/** Gives the app the public key for card data, and decrypts what the app has encrypted with it. */
export class CardKeys {
  /** The Base64 body of the public key, without the marker lines. */
  get publicKey(): string {
    return this.keys.publicKey.export({ type: 'spki', format: 'der' }).toString('base64');
  }

  /** Decrypts the secret fields of a card. Refuses a secret that isn't encrypted with this key. */
  decryptCardData<Card extends object>(card: Card): Card {
    const opened = Object.entries(card).map(([field, value]) => {
      if (!secrets.includes(field) || !value) return [field, value];
      try {
        return [field, this.decrypt(String(value))];
      } catch {
        throw refuse(400, `"${field}" is not encrypted with our key`);
      }
    });
    return Object.fromEntries(opened) as Card;
  }

  private decrypt(cipherText: string): string {
    const pem = this.keys.privateKey.export({ type: 'pkcs8', format: 'pem' }).toString();
    // The app uses SHA-256 for OAEP and SHA-1 for its mask function. node:crypto can't combine them.
    return forge.util.decodeUtf8(
      forge.pki.privateKeyFromPem(pem).decrypt(forge.util.decode64(cipherText), 'RSA-OAEP', {
        md: forge.md.sha256.create(),
        mgf1: { md: forge.md.sha1.create() },
      }),
    );
  }

  private get keys(): KeyPairKeyObjectResult {
    return (pair ??= generateKeyPairSync('rsa', { modulusLength: 2048 }));
  }
}

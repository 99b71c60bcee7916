import { generateKeyPairSync, type KeyPairKeyObjectResult } from 'node:crypto';
import type { PublicKeyAnswer } from '@core/records/cards';
import forge from 'node-forge';
import type { BackEnds } from './back-ends';

/** The key pair for card data. It is made at the first use: most tests never need it. */
export class CardKeys {
  private pair: KeyPairKeyObjectResult | undefined;

  /** The Base64 body of the public key, without the marker lines. */
  get publicKey(): string {
    return this.keys.publicKey.export({ type: 'spki', format: 'der' }).toString('base64');
  }

  /** Opens what the app encrypted. Throws when it was encrypted in another way, or not at all. */
  decrypt(cipherText: string): string {
    const pem = this.keys.privateKey.export({ type: 'pkcs8', format: 'pem' }).toString();
    // Node's own crypto can't mix the digests.
    return forge.util.decodeUtf8(
      forge.pki.privateKeyFromPem(pem).decrypt(forge.util.decode64(cipherText), 'RSA-OAEP', {
        md: forge.md.sha256.create(),
        mgf1: { md: forge.md.sha1.create() },
      }),
    );
  }

  private get keys(): KeyPairKeyObjectResult {
    return (this.pair ??= generateKeyPairSync('rsa', { modulusLength: 2048 }));
  }
}

export function cardKeyRoutes({ app, world }: BackEnds): void {
  app.get('/api/v2.0/payment/:accountType/uuid/:uuid/code?_format=json', (call): PublicKeyAnswer => {
    call.oneOf('accountType', ['mobile', 'home']);
    call.ownUuid();
    return { body: { publicKey: world.cardKeys.publicKey } };
  });
}

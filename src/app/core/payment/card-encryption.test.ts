/*
 * Encrypts with the public half of a fresh RSA key pair and decrypts with the private half to
 * compare the plain text. `beforeAll` sets the key and the `decrypt` function that the tests
 * share.
 */
import forge from 'node-forge';
import { beforeAll, describe, expect, test } from 'vitest';
import { encryptCardData } from './card-encryption';
import { encrypt } from './rsa';

let publicKey: string;
let decrypt: (text: string) => string;

beforeAll(async () => {
  const pair = await new Promise<forge.pki.rsa.KeyPair>((resolve, reject) =>
    forge.pki.rsa.generateKeyPair({ bits: 2048 }, (error, keys) => (error ? reject(error) : resolve(keys))),
  );
  publicKey = forge.util.encode64(forge.asn1.toDer(forge.pki.publicKeyToAsn1(pair.publicKey)).getBytes());
  decrypt = (text) => {
    // Both hashes must match those used by `encrypt`: SHA-256 for OAEP, SHA-1 for its mask.
    // Otherwise decryption fails.
    const options = { md: forge.md.sha256.create(), mgf1: { md: forge.md.sha1.create() } };
    return forge.util.decodeUtf8(pair.privateKey.decrypt(forge.util.decode64(text), 'RSA-OAEP', options));
  };
});

test('encrypts a text so that only the private key can read it, differently each time', () => {
  const texts = [encrypt(publicKey, 'Peña 4111'), encrypt(publicKey, 'Peña 4111')];
  expect(texts.map(decrypt)).toEqual(['Peña 4111', 'Peña 4111']);
  expect(texts[0]).not.toBe(texts[1]);
  // A 2048-bit key gives 256 bytes: 85 groups of three become 340 characters, and the last byte
  // becomes two more plus `==`.
  expect(texts[0]).toMatch(/^[A-Za-z\d+/]{342}==$/);
});

describe('encrypting a card', () => {
  const card = { numberCard: '4111111111111111', cvv: '123', numcard: '', name: 'Ana' };

  test('returns a new record, so that another try can start from the original card', () => {
    const { numberCard, cvv, ...rest } = encryptCardData(card, publicKey);
    expect([decrypt(numberCard), decrypt(cvv)]).toEqual(['4111111111111111', '123']);
    expect(rest).toEqual({ numcard: '', name: 'Ana' });
    expect(card.cvv).toBe('123');
  });

  // 'no key' passes the check for a missing key, so its error has to come from `encrypt`.
  test.each([undefined, '', 'no key'])('throws if the key is "%s"', (key) => {
    expect(() => encryptCardData(card, key)).toThrow();
  });
});

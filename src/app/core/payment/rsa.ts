// Import only the files of the encryption library that are needed. They are a third of the whole library, and customers
// on slow networks wait for them before they can pay.
import 'node-forge/lib/rsa.js';
import 'node-forge/lib/sha256.js';
import forge from 'node-forge/lib/forge.js';

/**
 * Encrypts a text with the back end's public RSA key, which is given in Base64, and returns the result in Base64. The
 * method is RSA-OAEP with SHA-256, and with SHA-1 in its mask. The browser's own crypto functions can't combine the
 * two.
 */
export function encrypt(publicKey: string, text: string): string {
  const { asn1, md, pki, util } = forge;
  const key = pki.publicKeyFromAsn1(asn1.fromDer(util.decode64(publicKey)));
  const options = { md: md.sha256.create(), mgf1: { md: md.sha1.create() } };
  return util.encode64(key.encrypt(util.encodeUtf8(text), 'RSA-OAEP', options));
}

// These files are a third of the whole package. Customers on slow networks wait for them before they can pay.
import 'node-forge/lib/rsa.js';
import 'node-forge/lib/sha256.js';
import forge from 'node-forge/lib/forge.js';

/**
 * Encrypts a text with the back end's key, the Base64 body of an RSA public key. Returns Base64. The method is RSA-OAEP
 * with SHA-256, and SHA-1 in its mask: the browser's own crypto can't combine the two.
 */
export function encrypt(publicKey: string, text: string): string {
  const { asn1, md, pki, util } = forge;
  const key = pki.publicKeyFromAsn1(asn1.fromDer(util.decode64(publicKey)));
  const options = { md: md.sha256.create(), mgf1: { md: md.sha1.create() } };
  return util.encode64(key.encrypt(util.encodeUtf8(text), 'RSA-OAEP', options));
}

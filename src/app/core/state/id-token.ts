import type { IdTokenClaims } from '../records/identity';
import { fromBase64Url } from '../storage/base64url';

/**
 * Reads a token's claims without checking its signature, which is left to the back end. Undefined if the text isn't a
 * token.
 */
export function decodeIdToken(token: string | null | undefined): IdTokenClaims | undefined {
  try {
    const claims = JSON.parse(new TextDecoder().decode(fromBase64Url(token?.split('.')[1] ?? '')));
    return typeof claims?.exp === 'number' ? claims : undefined;
  } catch {
    return undefined;
  }
}

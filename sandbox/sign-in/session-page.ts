import { randomUUID } from 'node:crypto';
import type { Customer } from '../world/customers';
import type { Tokens } from '../world/tokens';

/**
 * Returns the values that a sign-in with a password leaves in the browser's storage. The tokens are unencrypted: the
 * app encrypts them at the next renewal.
 */
function storedSession(customer: Customer, tokens: Tokens, isRemembered: boolean): Record<string, string> {
  const opened = tokens.openSession(customer, 'username-password');
  const [IdToken, AccessToken, RefreshToken] = [opened.IdToken, opened.AccessToken, opened.RefreshToken].map(String);
  const claims = tokens.read(IdToken);
  if (!claims) throw new Error('The session has no token');
  const user = customer.email ?? customer.phone ?? '';
  return {
    IdToken,
    AccessToken,
    ...(isRemembered && { RefreshToken, savedUsername: user, deviceID: randomUUID() }),
    rememberCheck: String(isRemembered),
    tokenexpiry: String(claims.exp * 1000 - 300_000),
    tokenServerRequestTime: String(claims.iat * 1000 - 300_000),
    tokenLocalRequestTime: String(Date.now()),
    authTime: String(claims.auth_time),
    userUUID: customer.uuid,
    currentuser: user,
    ...(!customer.email && { userPhone: user }),
    signInName: user,
    userType: 'EL',
    secureLogin: String(claims.secLogin),
    hasPassword: String(claims.hasPwd),
    ucc: String(claims.ucc),
    ucct: String(claims.ucct),
    aud: String(claims.aud),
    connection_type: String(claims.ct),
    authenticationMethod: customer.email ? 'email' : 'phone',
    authenticationProvider: 'norvoId',
  };
}

/** Creates a page that clears the browser's storage, stores a new session there and opens the app. */
export function sessionPage(customer: Customer, tokens: Tokens, isRemembered: boolean): Response {
  const entries = JSON.stringify(storedSession(customer, tokens, isRemembered)).replaceAll('<', '\\u003c');
  const text = `<!doctype html><meta charset="utf-8"><link rel="icon" href="data:,"><title>Kelda</title><script>
const former = indexedDB.deleteDatabase('keyval-store');
former.onsuccess = former.onerror = former.onblocked = () => {
  localStorage.clear();
  Object.assign(localStorage, ${entries});
  location.replace('/');
};
</script>`;
  return new Response(text, { headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' } });
}

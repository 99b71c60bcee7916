import { createHash, randomUUID } from 'node:crypto';
import type { Settings } from '@core/settings';
import type { BackEnds } from '../back-ends/back-ends';
import { Refusal, refuse, type Call } from '../http/endpoints';
import type { Customer } from '../world/customers';

const tenant = '/backend/auth0';
const client = 'kelda-auth0';
/** Id of the device build, which is also the scheme of the addresses that lead back to it. */
export const deviceApp = 'com.norvo.kelda';

/** Completed sign-in that the app can exchange for tokens once. */
interface Grant {
  customer: Customer;
  nonce: string;
  codeChallenge: string;
  redirectUri: string;
}

/** Returns only those settings of the app that make it sign users in through Auth0. */
export const auth0Settings = (origin: string): Partial<Settings> => ({
  auth0Enabled: 'true',
  AUTH0_DOMAIN: origin + tenant,
  AUTH0_CLIENT_ID: client,
});

/**
 * Declares the endpoints of a simulated Auth0 tenant: its sign-in page, its tokens, and the session that it keeps in a
 * cookie.
 */
export function auth0Routes({ outside, world }: BackEnds): void {
  const grants = new Map<string, Grant>();

  /** Sends the user back to the app, and stores in a cookie that `user` is signed in at Auth0. */
  const sendBack = ({ query, origin }: Call, user: string): Response => {
    const back = registered(query['redirect_uri'], origin);
    const customer = world.customer(user);
    if (customer && customer.signInObstacle !== 'unconfirmed') {
      const code = randomUUID();
      const { nonce, code_challenge: codeChallenge, redirect_uri: redirectUri } = query;
      grants.set(code, { customer, nonce, codeChallenge, redirectUri });
      back.searchParams.set('code', code);
    } else {
      back.searchParams.set('error', 'access_denied');
      // Our back end refuses unconfirmed users, but they still count as signed in at Auth0.
      back.searchParams.set('error_description', customer ? 'LOGIN:ERR1' : 'El usuario ya no existe');
    }
    back.searchParams.set('state', query['state']);
    return redirect(back, encodeURIComponent(user));
  };

  const page =
    `${tenant}/authorize?client_id=${client}&redirect_uri&scope&response_type=code&response_mode=query` +
    '&state&nonce&code_challenge&code_challenge_method=S256&auth0Client&[screen_hint]&[prompt=login]';
  outside.get(page, (call) => {
    const user = /(?:^|; )auth0=([^;]+)/.exec(call.header('cookie') ?? '')?.[1];
    const { screen_hint: screen, prompt } = call.query;
    return user && prompt !== 'login' ? sendBack(call, decodeURIComponent(user)) : signInPage(screen);
  });
  outside.post(page, (call) => {
    const { username = '', password = '' } = call.body;
    const customer = world.customer(String(username));
    if (!customer || customer.password !== password)
      return signInPage(call.query['screen_hint'], 'Usuario o contraseña incorrectos');
    return sendBack(call, customer.user);
  });

  outside.post(`${tenant}/oauth/token`, (call) => {
    const { grant_type: type, client_id: id } = call.requireFields('grant_type', 'client_id');
    if (id !== client) throw refusal('unauthorized_client', 'Unknown client');
    if (type === 'authorization_code') return answer(exchange(call));
    if (type === 'refresh_token') return answer(renew(call));
    throw refusal('unsupported_grant_type', `Unsupported grant type: ${type}`);
  });

  const exchange = (call: Call) => {
    const {
      code,
      code_verifier: verifier,
      redirect_uri: redirectUri,
    } = call.requireFields('code', 'code_verifier', 'redirect_uri');
    const grant = grants.get(code);
    grants.delete(code);
    if (!grant) throw refusal('invalid_grant', 'Invalid authorization code');
    const challenge = createHash('sha256').update(verifier).digest('base64url');
    if (challenge !== grant.codeChallenge) throw refusal('invalid_grant', 'Failed to verify code verifier');
    if (redirectUri !== grant.redirectUri) throw refusal('invalid_grant', 'The redirect address is another one');
    const { customer, nonce } = grant;
    const issuer = { iss: `${call.origin}${tenant}/`, aud: client, sub: `auth0|${customer.uuid}`, nonce };
    return world.tokens.openSession(customer, 'username-password', true, issuer);
  };

  const renew = (call: Call) => {
    const { refresh_token: token } = call.requireFields('refresh_token');
    const uuid = world.tokens.sessionOf(token)?.uuid;
    const customer = world.customers.find((known) => known.uuid === uuid);
    if (!customer) throw refusal('invalid_grant', 'Unknown or invalid refresh token.');
    return world.tokens.rotate(customer, token);
  };

  const answer = ({ IdToken, AccessToken, RefreshToken }: ReturnType<typeof exchange>) => ({
    id_token: IdToken,
    access_token: AccessToken,
    refresh_token: RefreshToken,
    token_type: 'Bearer',
    expires_in: world.tokens.lifetime,
  });

  outside.post(`${tenant}/dbconnections/change_password`, (call) => {
    const { client_id: id, email, connection } = call.requireFields('client_id', 'email', 'connection');
    if (id !== client || connection !== 'Username-Password-Authentication')
      throw refuse(400, 'The client or its connection is unknown');
    // Give the same answer whether or not the address belongs to a user, as Auth0 does.
    if (email.includes('@') && world.customer(email))
      world.messages.send({ to: email, text: 'Cambia tu contraseña de Kelda' });
    return new Response("We've just sent you an email to reset your password.");
  });

  outside.get(`${tenant}/v2/logout?client_id=${client}&returnTo&auth0Client`, ({ query, origin }) =>
    redirect(registered(query['returnTo'], origin), ''),
  );
}

function registered(address: string, origin: string): URL {
  const back = new URL(address);
  if (back.origin !== origin && back.protocol !== `${deviceApp}:`)
    throw refuse(400, 'The address to return to is not registered');
  return back;
}

/** Redirects and stores in a cookie who is signed in at Auth0. An empty `user` signs out. */
function redirect(to: URL, user: string): Response {
  const cookie = `auth0=${user}; Path=${tenant}; HttpOnly; SameSite=Lax${user ? '' : '; Max-Age=0'}`;
  return new Response(null, { status: 303, headers: { location: to.href, 'set-cookie': cookie } });
}

const refusal = (error: string, error_description: string): Refusal => new Refusal(403, { error, error_description });

/** Auth0's sign-in page. Its form is sent to the page's own address, which contains the address to return to. */
function signInPage(screen: string | undefined, failure = ''): Response {
  const title = screen === 'signup' ? 'Crea tu cuenta' : 'Ingresa a tu cuenta';
  const text = `<!doctype html><html lang="es"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<link rel="icon" href="data:,">
<title>${title}</title>
<style>form{font:16px sans-serif;display:grid;gap:1rem;max-width:20rem;margin:3rem auto;padding:0 1rem}
label{display:grid;gap:.25rem}input,button{font:inherit;padding:.75rem}[role=alert]{color:#b00020}</style>
<form method="post"><h1>${title}</h1><p>Página de Auth0, fuera de la app.</p>
${failure && `<p role="alert">${failure}</p>`}
<label>Usuario <input name="username" autocomplete="username" required autofocus></label>
<label>Contraseña <input name="password" type="password" autocomplete="current-password" required></label>
<button>Continuar</button></form>`;
  return new Response(text, { headers: { 'content-type': 'text/html; charset=utf-8' } });
}

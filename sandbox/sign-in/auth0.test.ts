/*
 * Plays the browser's part in the Auth0 sign-in against a running sandbox: it posts the password
 * to the sign-in page, takes the code from the redirect, and trades it for tokens. The tests check
 * that codes and refresh tokens work only once.
 */
import { createHash } from 'node:crypto';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createSandbox, type Sandbox } from '../server';
import { PASSWORD } from '../world/customers';

let sandbox: Sandbox;
let address: string;

beforeEach(async () => {
  // The folder doesn't exist, so the settings fall back to their defaults, among them the API key
  // `sandbox-key` that the last test sends.
  sandbox = createSandbox({ country: 'SV', dist: '/nowhere', auth0: true });
  address = await sandbox.start();
});
afterEach(() => sandbox.stop());

/**
 * Only its SHA-256 hash goes to the sign-in page. The token endpoint hashes the verifier again and
 * compares the two.
 */
const verifier = 'only-the-browser-knows-it';

/** Signs in on Auth0's page and returns the code with which it leads back to the app. */
async function codeFor(username: string): Promise<string> {
  const query = new URLSearchParams({
    client_id: 'kelda-auth0',
    redirect_uri: address,
    scope: 'openid offline_access',
    response_type: 'code',
    response_mode: 'query',
    state: 'state',
    nonce: 'nonce',
    code_challenge: createHash('sha256').update(verifier).digest('base64url'),
    code_challenge_method: 'S256',
    auth0Client: 'test',
  });
  const body = new URLSearchParams({ username, password: PASSWORD });
  const page = `${address}/backend/auth0/authorize?${query}`;
  // The redirect isn't followed, because the code is in its `location` header.
  const response = await fetch(page, { method: 'POST', body, redirect: 'manual' });
  return new URL(response.headers.get('location') ?? '').searchParams.get('code') ?? '';
}

async function tokens(grant: Record<string, string>): Promise<Record<string, string>> {
  const body = new URLSearchParams({ client_id: 'kelda-auth0', redirect_uri: address, ...grant });
  return (await fetch(`${address}/backend/auth0/oauth/token`, { method: 'POST', body })).json();
}
const exchange = (code: string, code_verifier = verifier) =>
  tokens({ grant_type: 'authorization_code', code, code_verifier });
const renew = (refresh_token: string) => tokens({ grant_type: 'refresh_token', refresh_token });

test('exchanges a code for tokens once, and only for the browser that started the sign-in', async () => {
  // Uses a code of its own, since a failed exchange consumes the code too.
  expect((await exchange(await codeFor('ana'), 'guessed')).error).toBe('invalid_grant');
  const code = await codeFor('ana');
  expect((await exchange(code)).id_token).toBeTruthy();
  expect((await exchange(code)).error).toBe('invalid_grant');
});

test('accepts a refresh token once, and the back ends accept the renewed tokens', async () => {
  const first = await exchange(await codeFor('ana'));
  const next = await renew(first.refresh_token);
  expect((await renew(first.refresh_token)).error).toBe('invalid_grant');
  // The refused repetition above must not end the session: the newer refresh token still works.
  const { id_token } = await renew(next.refresh_token);
  const headers = { authorization: `Bearer ${id_token}`, 'x-api-key': 'sandbox-key' };
  expect((await fetch(`${address}/backend/identity/users/me`, { headers })).status).toBe(200);
});

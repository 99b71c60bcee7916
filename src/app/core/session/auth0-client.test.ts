/*
 * Checks which addresses `handleReturn` takes for a return from Auth0, what address it leaves
 * behind and which failure it reports. Each case sets the page's address first, because
 * `handleReturn` reads `window.location` itself.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, test } from 'vitest';
import { Auth0Client } from './auth0-client';
import { MemoryStore, testSession } from './testing/test-session';

const start = window.location.href;
// The cases change the address of the page that runs the tests, so restore it after each one.
afterEach(() => history.replaceState(null, '', start));

// Auth0's client refuses a return from its sign-in page here, because these tests have started no sign-in.
test.each([
  [
    'is handled, and its code is removed from the address',
    'true',
    '/mis-servicios?code=c&state=s',
    '/mis-servicios',
    'Invalid state',
  ],
  ['is ignored on the sign-in page', 'true', '/ingresar?code=c&state=s', '/ingresar?code=c&state=s', undefined],
  ['is ignored if the address has no state', 'true', '/?code=c', '/?code=c', undefined],
  ['is ignored in a country without Auth0', 'false', '/?code=c&state=s', '/?code=c&state=s', undefined],
] as const)('a return from the Auth0 page %s', async (_, auth0Enabled, address, after, failure) => {
  const settings = { auth0Enabled, AUTH0_DOMAIN: 'auth0.test', AUTH0_CLIENT_ID: 'client' };
  TestBed.configureTestingModule({ providers: testSession(settings, new MemoryStore()) });
  history.replaceState(null, '', address);
  const client = TestBed.inject(Auth0Client);
  await client.handleReturn();
  // In the first case `storeAnswer` catches the refusal, so the query is still removed afterwards.
  expect(window.location.pathname + window.location.search).toBe(after);
  expect(client.returnFailure()).toBe(failure);
});

/*
 * Runs `Auth0Cache` with the test session's `EncryptionService` and the browser's `localStorage`,
 * and checks what is stored, what can be read back, and that a closed cache stores nothing.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { EncryptionService } from '../storage/encryption.service';
import { Auth0Cache } from './auth0-cache';
import { MemoryStore, testSession } from './testing/test-session';

const key = '@@auth0spajs@@::app::default::openid';
const entry = { body: { refresh_token: 'r.e.f' }, expiresAt: 1 };

function setUp() {
  TestBed.configureTestingModule({ providers: testSession({}, new MemoryStore()) });
  const encryption = TestBed.inject(EncryptionService);
  return { encryption, cache: new Auth0Cache(encryption) };
}

test('the cache encrypts its entries, which can’t be read any more once the key is deleted', async () => {
  const { encryption, cache } = setUp();
  await cache.set(key, entry);
  expect(localStorage.getItem(key)).not.toContain('r.e.f');
  expect(await cache.get(key)).toEqual(entry);
  await encryption.logout();
  // Decryption yields no text without the key, so `get` returns undefined and never reaches
  // `JSON.parse`.
  expect(await cache.get(key)).toBeUndefined();
});

test('the cache reads entries that earlier versions stored without encryption', async () => {
  const { cache } = setUp();
  localStorage.setItem(key, JSON.stringify(entry));
  expect(await cache.get(key)).toEqual(entry);
  expect(cache.allKeys()).toEqual([key]);
});

test('the cache stores nothing when a renewal is answered after the sign-out', async () => {
  const { cache } = setUp();
  // Not awaited yet, because `set` pauses at `encrypt` and checks for the end of the session only
  // afterwards. `close` has to run within that pause.
  const storing = cache.set(key, entry);
  cache.close();
  await storing;
  expect(localStorage.getItem(key)).toBeNull();
});

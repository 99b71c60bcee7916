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

test('what Auth0 keeps can be read by the app alone, and no more once its key is lost', async () => {
  const { encryption, cache } = setUp();
  await cache.set(key, entry);
  expect(localStorage.getItem(key)).not.toContain('r.e.f');
  expect(await cache.get(key)).toEqual(entry);
  await encryption.logout();
  expect(await cache.get(key)).toBeUndefined();
});

test('a session that was kept in the clear goes on', async () => {
  const { cache } = setUp();
  localStorage.setItem(key, JSON.stringify(entry));
  expect(await cache.get(key)).toEqual(entry);
  expect(cache.allKeys()).toEqual([key]);
});

test('a renewal that is answered after the sign-out leaves nothing', async () => {
  const { cache } = setUp();
  const storing = cache.set(key, entry);
  cache.close();
  await storing;
  expect(localStorage.getItem(key)).toBeNull();
});

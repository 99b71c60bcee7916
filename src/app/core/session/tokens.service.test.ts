/*
 * Checks how `TokensService` reads the refresh token and brings stored tokens back into memory.
 * The tests put plain or encrypted values into browser storage or the in-memory database, call the
 * service, and compare its result with what is stored afterwards. Two tests change the storage
 * while a call is still pending, so there the order of the lines matters.
 */
import { TestBed } from '@angular/core/testing';
import { lastValueFrom } from 'rxjs';
import { describe, expect, test } from 'vitest';
import { EncryptionService } from '../storage/encryption.service';
import { idToken, refreshToken, tokenExpiry } from '../storage/stored-keys';
import { LiveTokensService } from '../state/live-tokens.service';
import { MemoryStore, testSession } from './testing/test-session';
import { TokensService } from './tokens.service';

function setUp(auth0Enabled: 'true' | 'false' = 'false') {
  const store = new MemoryStore();
  TestBed.configureTestingModule({ providers: testSession({ auth0Enabled }, store) });
  const encryption = TestBed.inject(EncryptionService);
  return { store, encryption, tokens: TestBed.inject(TokensService), memory: TestBed.inject(LiveTokensService) };
}

describe('reading the refresh token', () => {
  // The values are the `auth0Enabled` setting, the token, whether it is encrypted before it is
  // stored, and the expected result. The same three-part form that is removed here isn't tested
  // with Auth0, whose tokens need no fixed number of parts.
  test.each([
    ['accepts one without encryption from an older session', 'false', 'a.b.c.d.e', false, 'a.b.c.d.e'],
    ['accepts an encrypted one', 'false', 'a.b.c.d.e', true, 'a.b.c.d.e'],
    ['removes one with three parts', 'false', 'a.b.c', true, undefined],
    ['accepts any form from Auth0', 'true', 'v1.abc', true, 'v1.abc'],
    ['removes the text "undefined"', 'true', 'undefined', false, undefined],
  ] as const)('%s', async (_, auth0Enabled, token, isSealed, usable) => {
    const { tokens, encryption } = setUp(auth0Enabled);
    refreshToken.set(isSealed ? await encryption.encrypt(token) : token);
    expect(await tokens.getRefreshToken()).toBe(usable);
    // An unusable token must also disappear from storage, and a usable one must stay there.
    expect(refreshToken.get() !== undefined).toBe(usable !== undefined);
  });

  test('keeps a token that a renewal stores while an unreadable one is removed', async () => {
    const { tokens, encryption } = setUp();
    const lost = await encryption.encrypt('a.b.c.d.e');
    // After this, the text encrypted above can no longer be decrypted, which makes it the
    // unreadable token of this test.
    await encryption.logout();
    refreshToken.set(lost);
    const answer = tokens.getRefreshToken();
    // Runs while the read above is still pending. A removal that didn't check whether the stored
    // value is still the one it read would delete this newer token.
    refreshToken.set('n.e.w.e.r');
    expect(await answer).toBeUndefined();
    expect(refreshToken.get()).toBe('n.e.w.e.r');
  });
});

describe('restoring the tokens', () => {
  test('loads both tokens into memory, decrypted', async () => {
    const { tokens, encryption, memory } = setUp();
    idToken.set('id');
    refreshToken.set(await encryption.encrypt('a.b.c.d.e'));
    await lastValueFrom(tokens.updateToken());
    expect([memory.idToken(), memory.refreshToken()]).toEqual(['id', 'a.b.c.d.e']);
  });

  test('uses the copy if browser storage has lost the id token', async () => {
    const { tokens, encryption, memory, store } = setUp();
    // Leaves a trace of a session in storage while the id token itself is missing.
    tokenExpiry.set('1');
    // This key holds the encrypted copy of the id token, as `SessionWriter` writes it.
    store.records.set('amplify_access_token', await encryption.encrypt('id'));
    await lastValueFrom(tokens.updateToken());
    expect([memory.idToken(), idToken.get()]).toEqual(['id', 'id']);
  });

  test('does not restore a session that ended meanwhile', async () => {
    const { tokens, encryption, memory, store } = setUp();
    tokenExpiry.set('1');
    store.records.set('amplify_access_token', await encryption.encrypt('id'));
    // `lastValueFrom` subscribes at once, so the restoring is already under way when the storage
    // is cleared. Awaiting it first would test a finished restore instead.
    const restored = lastValueFrom(tokens.updateToken());
    localStorage.clear();
    await restored;
    expect([memory.idToken(), idToken.get()]).toEqual(['', undefined]);
  });
});

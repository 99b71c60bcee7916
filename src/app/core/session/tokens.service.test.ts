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

describe('the refresh token', () => {
  test.each([
    ['in the clear, of an older session', 'false', 'a.b.c.d.e', false, 'a.b.c.d.e'],
    ['sealed', 'false', 'a.b.c.d.e', true, 'a.b.c.d.e'],
    ['of three parts', 'false', 'a.b.c', true, undefined],
    ['of Auth0, in any shape', 'true', 'v1.abc', true, 'v1.abc'],
    ['the text "undefined"', 'true', 'undefined', false, undefined],
  ] as const)('%s', async (_, auth0Enabled, token, isSealed, usable) => {
    const { tokens, encryption } = setUp(auth0Enabled);
    refreshToken.set(isSealed ? await encryption.encrypt(token) : token);
    expect(await tokens.getRefreshToken()).toBe(usable);
    expect(refreshToken.get() !== undefined).toBe(usable !== undefined);
  });

  test('is removed when its key is gone, but not one that a renewal has just stored', async () => {
    const { tokens, encryption } = setUp();
    const lost = await encryption.encrypt('a.b.c.d.e');
    await encryption.logout();
    refreshToken.set(lost);
    const answer = tokens.getRefreshToken();
    refreshToken.set('n.e.w.e.r');
    expect(await answer).toBeUndefined();
    expect(refreshToken.get()).toBe('n.e.w.e.r');
  });
});

describe('restoring the tokens', () => {
  test('brings both into memory in the clear', async () => {
    const { tokens, encryption, memory } = setUp();
    idToken.set('id');
    refreshToken.set(await encryption.encrypt('a.b.c.d.e'));
    await lastValueFrom(tokens.updateToken());
    expect([memory.idToken(), memory.refreshToken()]).toEqual(['id', 'a.b.c.d.e']);
  });

  test('takes the copy when browser storage has lost the id token', async () => {
    const { tokens, encryption, memory, store } = setUp();
    tokenExpiry.set('1');
    store.records.set('amplify_access_token', await encryption.encrypt('id'));
    await lastValueFrom(tokens.updateToken());
    expect([memory.idToken(), idToken.get()]).toEqual(['id', 'id']);
  });

  test('does not bring back a session that ended meanwhile', async () => {
    const { tokens, encryption, memory, store } = setUp();
    tokenExpiry.set('1');
    store.records.set('amplify_access_token', await encryption.encrypt('id'));
    const restored = lastValueFrom(tokens.updateToken());
    localStorage.clear();
    await restored;
    expect([memory.idToken(), idToken.get()]).toEqual(['', undefined]);
  });
});

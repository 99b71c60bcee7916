/*
 * Checks what `SessionWriter` leaves in browser storage, in `LiveTokensService` and in the app's
 * database after it receives tokens. The tests build an answer with `tokenWith`, pass it to
 * `store` and read the results back, decrypting them where needed. `newSession` separates a
 * sign-in, which replaces the tokens, from a renewal, which needs an id token that is already
 * stored. `setUp` supplies that token, so it must run before `store`.
 */
import { TestBed } from '@angular/core/testing';
import { describe, expect, test } from 'vitest';
import type { IdTokenClaims } from '../records/identity';
import type { Settings } from '../settings';
import { EncryptionService } from '../storage/encryption.service';
import { accessToken, idToken, refreshToken } from '../storage/stored-keys';
import { LiveTokensService } from '../state/live-tokens.service';
import { acceptHeReturn, expectHeReturn } from './he-return';
import { SessionState } from '../state/session-state';
import { SessionWriter, StoreSessionOptions } from './session-writer.service';
import { MemoryStore, testSession, tokenWith } from './testing/test-session';

function setUp(settings: Partial<Settings> = {}) {
  // Begin with an open session, because without one only the tokens of a new sign-in are stored.
  idToken.set('before');
  const store = new MemoryStore();
  TestBed.configureTestingModule({ providers: testSession(settings, store) });
  return {
    store,
    writer: TestBed.inject(SessionWriter),
    memory: TestBed.inject(LiveTokensService),
    open: (text: string | undefined) => TestBed.inject(EncryptionService).decrypt(text),
  };
}

test('stores all tokens, and encrypts all but the id token', async () => {
  const { writer, store, memory, open } = setUp();
  const IdToken = tokenWith({});
  await writer.store({ IdToken, AccessToken: 'access', RefreshToken: 'a.b.c.d.e' }, { newSession: true });

  expect([idToken.get(), memory.idToken(), memory.refreshToken()]).toEqual([IdToken, IdToken, 'a.b.c.d.e']);
  // The id token is blanked because it is stored in readable form. The pattern below includes the
  // quotes around `access`, so that the key `amplify_access_token` doesn't match it.
  const kept = JSON.stringify([{ ...localStorage, IdToken: '' }, [...store.records]]);
  expect(kept).not.toMatch(/"access"|a\.b\.c\.d\.e/);
  expect(await open(accessToken.get())).toBe('access');
  expect(await open(refreshToken.get())).toBe('a.b.c.d.e');
  // Despite its name, this key holds the copy of the id token, not of the access token. `store`
  // starts to write the copies without waiting for them, so they are read only after the awaited
  // decryptions above.
  expect(await open(store.records.get('amplify_access_token') as string)).toBe(IdToken);
  expect(await open(store.records.get('amplify_refresh_token') as string)).toBe('a.b.c.d.e');
});

describe('the values that are read from a new id token and stored', () => {
  // `auth_time` differs from the token's `exp` of 1003600, so `authTime` shows which of the two
  // was used. For Auth0 it is `exp`, even if `auth_time` is present.
  const own = { auth_time: 999_000, email: 'ana@norvo.com', phone: '50588887777', ucc: 'web' };
  // The last element maps raw storage keys to expected values, and null means that the key is
  // absent. The expiry is in milliseconds: 1003600 * 1000 - 300000 = 1003300000 for the identity
  // back end, but 1003590000 for Auth0, where only 10000 is subtracted.
  const cases: [string, StoreSessionOptions, Partial<IdTokenClaims>, Record<string, string | null>][] = [
    [
      'a sign-in at the identity back end',
      { newSession: true },
      { ...own, secLogin: true, hasPwd: 'true', aud: 'client' },
      {
        tokenexpiry: '1003300000',
        tokenServerRequestTime: '999700000',
        authTime: '999000',
        currentuser: 'ana@norvo.com',
        userUUID: 'u1',
        secureLogin: 'true',
        hasPassword: 'true',
        ucc: 'web',
        aud: 'client',
      },
    ],
    [
      'a user with a phone number only',
      {},
      { phone: '50588887777' },
      { currentuser: '50588887777', authTime: '1003600' },
    ],
    [
      'a sign-in at Auth0 with a one-time code',
      { issuer: 'auth0', newSession: true },
      { ...own, ct: 'sms', secLogin: false },
      {
        tokenexpiry: '1003590000',
        authTime: '1003600',
        currentuser: '88887777',
        userPhone: '88887777',
        secureLogin: 'false',
        connection_type: 'sms',
        ucc: null,
      },
    ],
    [
      'a session that keeps the stored user name',
      { keepUser: true },
      { ...own, aud: 'other' },
      { currentuser: 'before', aud: null },
    ],
  ];
  test.each(cases)('describe %s', async (_, options, claims, stored) => {
    // Gives the `keepUser` case a name to preserve and the other cases one that they must replace.
    localStorage.setItem('currentuser', 'before');
    await setUp().writer.store({ IdToken: tokenWith(claims) }, options);
    const found = Object.fromEntries(Object.keys(stored).map((key) => [key, localStorage.getItem(key)]));
    expect(found).toEqual(stored);
  });
});

describe('the stored refresh token', () => {
  // Options and token belong to the second answer; the last value is expected both in storage and
  // in memory. `a.b` fails the length check, so without `newSession` the writer skips its refresh
  // token step and the older token stays.
  test.each<[string, StoreSessionOptions, string | undefined, string]>([
    ['stays if a renewal returns none', {}, undefined, 'o.l.d.e.r'],
    ['stays if a renewal returns an invalid one', {}, 'a.b', 'o.l.d.e.r'],
    ['is replaced by a new one', {}, 'n.e.w.e.r', 'n.e.w.e.r'],
    ['is removed if a sign-in returns none, as it may belong to another user', { newSession: true }, undefined, ''],
    [
      'is removed if the user doesn’t want to be remembered',
      { newSession: true, forgetRefreshToken: true },
      'n.e.w.e.r',
      '',
    ],
  ])('%s', async (_, options, RefreshToken, kept) => {
    const { writer, memory, open } = setUp();
    await writer.store({ IdToken: tokenWith({}), RefreshToken: 'o.l.d.e.r' });
    memory.refreshToken.set('o.l.d.e.r');
    // Both answers carry the user id `u1`, so `endOtherSession` returns early and a removal here
    // comes from `store` itself.
    await writer.store({ IdToken: tokenWith({}), RefreshToken }, options);
    expect(await open(refreshToken.get())).toBe(kept);
    expect(memory.refreshToken() ?? '').toBe(kept);
  });
});

test.each([undefined, 'no.token'])('stores nothing if the id token of an answer is %s', async (IdToken) => {
  const { writer, store } = setUp();
  await expect(writer.store({ IdToken, AccessToken: 'access' }, { newSession: true })).rejects.toThrow();
  // Compares the whole storage, so that a single claim or token written before the rejection would
  // fail the test.
  expect([{ ...localStorage }, store.records.size]).toEqual([{ IdToken: 'before' }, 0]);
});

test.each([
  ['in this browser tab', () => TestBed.inject(SessionState).end()],
  ['in another browser tab', () => localStorage.clear()],
])('drops tokens that arrive while the session ends %s', async (_, end) => {
  const { writer, memory } = setUp();
  // Not awaited on purpose: `store` has noted the count of ended sessions and now waits for the
  // encryption, which is the gap in which the session ends.
  const stored = writer.store({ IdToken: tokenWith({}), AccessToken: 'access' });
  end();
  expect(await stored).toBeUndefined();
  // Compares with the new token instead of expecting none, so a leftover `before` is accepted too.
  // `tokenWith` returns the same text for the same claims.
  expect([idToken.get() === tokenWith({}), accessToken.get(), memory.idToken()]).toEqual([false, undefined, '']);
});

test('a code from header enrichment is refused after a sign-in, but still accepted after a renewal of the tokens', async () => {
  const { writer } = setUp();
  const IdToken = tokenWith({});
  expectHeReturn();
  await writer.store({ IdToken });
  expect(acceptHeReturn()).toBe(true);
  // Expects a return anew, so that the refusal below can only come from the sign-in.
  expectHeReturn();
  await writer.store({ IdToken }, { newSession: true });
  expect(acceptHeReturn()).toBe(false);
});

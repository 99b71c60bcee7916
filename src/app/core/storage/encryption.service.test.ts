/*
 * Runs `EncryptionService` with in-memory storage, once as a browser build and once as a device
 * build, and then in cases where a store refuses to work. Rebuilding the injector over the same
 * `MemoryStore` stands for a reload: fields of the old service are gone, and only stored keys can
 * still decrypt.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, test } from 'vitest';
import { SecureStore } from '@platform/secure-store';
import { MemoryStore, testSession } from '../session/testing/test-session';
import { EncryptionService } from './encryption.service';

/**
 * Has dots like a real token, so that the check for "." in the sealed text means something, and
 * "é", which takes two bytes in UTF-8.
 */
const token = 'a.bc.d-é_f';

describe.each([
  ['web', 'true'],
  ['device', 'false'],
] as const)('EncryptionService on the %s', (_, isBrowserBuild) => {
  const store = new MemoryStore();
  const afterReload = () => {
    TestBed.resetTestingModule().configureTestingModule({ providers: testSession({ isBrowserBuild }, store) });
    return TestBed.inject(EncryptionService);
  };

  beforeEach(() => {
    // The store is shared by the tests of a run, so a key left by one test would otherwise serve
    // the next.
    store.records.clear();
    sessionStorage.clear();
  });

  test('decrypts a text that was encrypted before a reload', async () => {
    const sealed = await afterReload().encrypt(token);
    expect(sealed).not.toContain(token);
    expect(sealed).not.toContain('.');
    expect(await afterReload().decrypt(sealed)).toBe(token);
  });

  test('never encrypts a text twice, and returns the unencrypted values of older sessions as they are', async () => {
    const encryption = afterReload();
    const sealed = await encryption.encrypt(token);
    expect(await encryption.encrypt(sealed)).toBe(sealed);
    expect(await encryption.decrypt(token)).toBe(token);
    expect(await encryption.decrypt(undefined)).toBe('');
  });

  test('creates a single key when two first uses coincide', async () => {
    const encryption = afterReload();
    // Both calls start before a key exists and must share the promise in `generating`. With two
    // keys, the one stored last would win, and the other text would decrypt to ''.
    const sealed = await Promise.all([encryption.encrypt('one'), encryption.encrypt('two')]);
    expect(await Promise.all(sealed.map((text) => encryption.decrypt(text)))).toEqual(['one', 'two']);
  });

  test("cannot decrypt the previous user's texts after their sign-out", async () => {
    const encryption = afterReload();
    const sealed = await encryption.encrypt(token);
    await encryption.logout();
    expect(await encryption.decrypt(sealed)).toBe('');
    // Creates a new key. The old text now fails in `unseal`, whereas just after the sign-out there
    // was no key to try.
    await encryption.encrypt('of the next user');
    expect(await encryption.decrypt(sealed)).toBe('');
  });
});

test('scripts cannot read the key on the web, and devices keep it only in the secure store', async () => {
  const web = new MemoryStore();
  TestBed.configureTestingModule({ providers: testSession({}, web) });
  await TestBed.inject(EncryptionService).encrypt(token);
  const key = web.records.get('encryptionKey') as CryptoKey;
  // The store holds a `CryptoKey` object, not its bytes, and `importKey` made it non-extractable.
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();

  const device = new MemoryStore();
  TestBed.resetTestingModule().configureTestingModule({ providers: testSession({ isBrowserBuild: 'false' }, device) });
  await TestBed.inject(EncryptionService).encrypt(token);
  expect(await TestBed.inject(SecureStore).get('encryptionKey')).toBeTruthy();
  // An empty store shows that the fallback for a failing secure store wasn't used.
  expect(device.records.size).toBe(0);
});

test('the session lasts as long as the page in a browser that refuses to store the key', async () => {
  const store = new MemoryStore();
  // `makeKey` then falls back to `unsavedKey`, a field of the service, so the same instance has to
  // encrypt and decrypt.
  store.set = () => Promise.reject(new DOMException('The object could not be cloned', 'DataCloneError'));
  TestBed.configureTestingModule({ providers: testSession({}, store) });
  const encryption = TestBed.inject(EncryptionService);
  expect(await encryption.decrypt(await encryption.encrypt(token))).toBe(token);
});

test('a session survives a restart on a device whose secure store fails', async () => {
  const store = new MemoryStore();
  const broken = () => Promise.reject(new Error('osError'));
  // `available` stays true, so the service does try this store and has to cope with each rejection
  // by using `KeyValueStore`.
  const secureStore = { available: true, get: broken, set: broken, remove: broken };
  const afterRestart = () => {
    const providers = [
      testSession({ isBrowserBuild: 'false' }, store),
      { provide: SecureStore, useValue: secureStore },
    ];
    TestBed.resetTestingModule().configureTestingModule({ providers });
    return TestBed.inject(EncryptionService);
  };
  const sealed = await afterRestart().encrypt(token);
  expect(await afterRestart().decrypt(sealed)).toBe(token);
});

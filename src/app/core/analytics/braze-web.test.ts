/*
 * Runs the real engagement library with a stubbed network and checks which user it holds after
 * sign-ins, sign-outs and restarts. The wrapper publishes the loaded library as `window.appboy`,
 * which the tests read to see the result.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, test, vi } from 'vitest';
import { SETTINGS } from '../settings';
import { BrazeWeb } from './braze-web';

function brazeWith(brazeApiKey: string): BrazeWeb {
  const settings = { brazeApiKey, BRAZE_SDK_ENDPOINT: 'sdk.example', releaseEnv: 'prod' };
  TestBed.configureTestingModule({ providers: [{ provide: SETTINGS, useValue: settings }] });
  return TestBed.inject(BrazeWeb);
}

afterEach(() => {
  // The global outlives the test module, so a library left running would carry its user into the
  // next test.
  window.appboy?.destroy();
  delete window.appboy;
});

test('the engagement library keeps a user that was set before its start', async () => {
  vi.stubGlobal('fetch', async () => new Response('{}'));
  const braze = brazeWith('key');
  // Not awaited here, because the call can't finish until `start` loads the library.
  const named = braze.setProfile({ userId: 'user-1', gender: 'u', country: 'PA', attributes: { home: true } });
  expect(window.appboy).toBeUndefined();

  await braze.start();
  await named;
  expect(window.appboy?.getUser()?.getUserId()).toBe('user-1');
});

test('the engagement library forgets the user after a sign-out, even if it was not loaded at that time', async () => {
  vi.stubGlobal('fetch', async () => new Response('{}'));
  const braze = brazeWith('key');
  const nobody = () => window.appboy?.getUser()?.getUserId() ?? undefined;
  const profileOf = (userId: string) => ({ userId, gender: 'u', country: 'PA', attributes: {} }) as const;
  await braze.start();
  await braze.setProfile(profileOf('user-1'));
  await braze.clearUser();
  await braze.start();
  expect(nobody()).toBeUndefined();

  // The second user signs out before the library receives their profile.
  const late = braze.setProfile(profileOf('user-2'));
  // The profile call still holds the previous library promise. Signing out replaces that promise,
  // so the call finds a mismatch and drops `user-2`.
  await braze.clearUser();
  await braze.start();
  await late;
  expect(nobody()).toBeUndefined();

  // The third user's session ends while the library is not loaded, as after closing the browser.
  await braze.setProfile(profileOf('user-3'));
  // Destroying the library without wiping its data leaves `user-3` stored. The next start has to
  // notice that this isn't the current user.
  window.appboy?.destroy();
  // Injecting again would return the same instance, which has already loaded the library. A new
  // one has to load it afresh.
  await TestBed.runInInjectionContext(() => new BrazeWeb()).start();
  expect(nobody()).toBeUndefined();
});

test("the engagement library isn't loaded if there is no key, and no call waits for it", async () => {
  const braze = brazeWith('');
  await braze.start();
  await braze.logEvent('Braze Topup Clicked');
  expect(window.appboy).toBeUndefined();
});

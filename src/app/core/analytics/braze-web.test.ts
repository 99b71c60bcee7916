import { TestBed } from '@angular/core/testing';
import { afterEach, expect, test, vi } from 'vitest';
import { SETTINGS } from '../settings';
import { BrazeWeb } from './braze-web';

function kitWith(brazeApiKey: string): BrazeWeb {
  const settings = { brazeApiKey, BRAZE_SDK_ENDPOINT: 'sdk.example', releaseEnv: 'prod' };
  TestBed.configureTestingModule({ providers: [{ provide: SETTINGS, useValue: settings }] });
  return TestBed.inject(BrazeWeb);
}

afterEach(() => {
  window.appboy?.destroy();
  delete window.appboy;
});

test('the engagement library keeps a user that was set before its start', async () => {
  vi.stubGlobal('fetch', async () => new Response('{}'));
  const kit = kitWith('key');
  const named = kit.setProfile({ userId: 'user-1', gender: 'u', country: 'PA', attributes: { home: true } });
  expect(window.appboy).toBeUndefined();

  await kit.start();
  await named;
  expect(window.appboy?.getUser()?.getUserId()).toBe('user-1');
});

test('the engagement library removes the user of an earlier session, whenever that ended', async () => {
  vi.stubGlobal('fetch', async () => new Response('{}'));
  const kit = kitWith('key');
  const nobody = () => window.appboy?.getUser()?.getUserId() ?? undefined;
  const profileOf = (userId: string) => ({ userId, gender: 'u', country: 'PA', attributes: {} }) as const;
  await kit.start();
  await kit.setProfile(profileOf('user-1'));
  await kit.forget();
  await kit.start();
  expect(nobody()).toBeUndefined();

  // The second user signs out before the library receives their profile.
  const late = kit.setProfile(profileOf('user-2'));
  await kit.forget();
  await kit.start();
  await late;
  expect(nobody()).toBeUndefined();

  // The third user's session ends while the library is not loaded, as after closing the browser.
  await kit.setProfile(profileOf('user-3'));
  window.appboy?.destroy();
  await TestBed.runInInjectionContext(() => new BrazeWeb()).start();
  expect(nobody()).toBeUndefined();
});

test("the engagement library isn't loaded if there is no key, and no call waits for it", async () => {
  const kit = kitWith('');
  await kit.start();
  await kit.logEvent('Braze Topup Clicked');
  expect(window.appboy).toBeUndefined();
});

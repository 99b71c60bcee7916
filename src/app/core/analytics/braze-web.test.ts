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

test('the user named before the start is known to the service after it', async () => {
  vi.stubGlobal('fetch', async () => new Response('{}'));
  const kit = kitWith('key');
  const named = kit.setProfile({ userId: 'user-1', gender: 'u', country: 'PA', attributes: { home: true } });
  expect(window.appboy).toBeUndefined();

  await kit.start();
  await named;
  expect(window.appboy?.getUser()?.getUserId()).toBe('user-1');
});

test('without a key nothing is loaded, and nothing waits', async () => {
  const kit = kitWith('');
  await kit.start();
  await kit.logEvent('Braze Topup Clicked');
  expect(window.appboy).toBeUndefined();
});

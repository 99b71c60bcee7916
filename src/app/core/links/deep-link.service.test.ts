import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { AccountSwitchService } from '../accounts/account-switch.service';
import type { UserAccount } from '../records/account';
import { AppUtilsService } from '../session/app-utils.service';
import { MemoryStore, testSession } from '../session/testing/test-session';
import { auth0DeeplinkObject, deeplinkObject } from '../storage/stored-keys';
import { NavigatorService } from '../ui/navigator.service';
import { DeepLinkService } from './deep-link.service';

const line: UserAccount = { businessUnit: 'mobile', msisdn: '701', billingType: 'prepaid' };

function setUp(auth0Enabled: 'true' | 'false' = 'false') {
  const open = vi.fn(async (_account: UserAccount, _tab?: string) => undefined);
  const forward = vi.fn(async () => true);
  TestBed.configureTestingModule({
    providers: [
      ...testSession({ auth0Enabled }, new MemoryStore()),
      { provide: AccountSwitchService, useValue: { open } },
      { provide: NavigatorService, useValue: { forward } },
    ],
  });
  return { open, forward, links: TestBed.inject(DeepLinkService), utils: TestBed.inject(AppUtilsService) };
}

test.each([
  ['/mobile/billing', '/ingresar', '/mis-servicios', true],
  ['/profile', '/ingresar', '/perfil', true],
  ['/login', '/ingresar/correo', '/mis-servicios', false],
  ['/dashboard', '/ingresar', '/mis-servicios', false],
  ['/movil/facturacion', undefined, undefined, false],
])('%s opens %s signed out and %s signed in', (address, signedOut, signedIn, isKept) => {
  const { links } = setUp();
  expect(links.receive(address, false)).toBe(signedOut);
  expect(deeplinkObject.get() !== undefined).toBe(isKept);
  expect(links.receive(address, true)).toBe(signedIn);
});

test('a kept link runs once, with the app covered meanwhile; no token of it is written down', async () => {
  const { links, open, utils } = setUp('true');
  links.receive('/mobile/consumptions?ott=secret&msisdn=701', false);
  expect(auth0DeeplinkObject.get()).toEqual({
    host: '',
    path: '/mobile/consumptions',
    url: '',
    queryString: 'msisdn=701',
  });
  open.mockImplementation(async () => void expect(utils.isDeeplinkInprogress()).toBe(true));
  expect(await links.openKept([line])).toBe(true);
  expect(await links.openKept([line])).toBe(false);
  expect(open).toHaveBeenCalledExactlyOnceWith(line, 'consumos');
  expect(utils.isDeeplinkInprogress()).toBe(false);
});

test('an account that can’t be opened leaves the app uncovered', async () => {
  const { links, open, utils } = setUp();
  links.receive('/mobile/consumptions', false);
  open.mockRejectedValue({ status: 500 });
  await expect(links.openKept([line])).rejects.toEqual({ status: 500 });
  expect(utils.isDeeplinkInprogress()).toBe(false);
});

test.each(['/mobile/billing', '/home/billing', 'https://other.test/mobile/consumptions'])(
  'nothing opens for %s, which a prepaid line can’t follow',
  async (path) => {
    const { links, open, forward } = setUp();
    deeplinkObject.set({ host: '', path, url: '', queryString: '' });
    expect(await links.openKept([line])).toBe(false);
    expect(open).not.toHaveBeenCalled();
    expect(forward).not.toHaveBeenCalled();
  },
);

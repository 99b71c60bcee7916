import { TestBed } from '@angular/core/testing';
import { describe, expect, test, vi } from 'vitest';
import { AccountSwitchService } from '../accounts/account-switch.service';
import type { UserAccount } from '../records/account';
import { AppUtilsService } from '../session/app-utils.service';
import { SessionState } from '../session/session-state';
import { MemoryStore, testSession } from '../session/testing/test-session';
import { auth0DeeplinkObject, deeplinkObject, paymentTypeForDeeplink } from '../storage/stored-keys';
import { NavigatorService } from '../ui/navigator.service';
import { DeepLinkService } from './deep-link.service';
import { PaymentReturnService } from './payment-return.service';

const line: UserAccount = { businessUnit: 'mobile', msisdn: '701', billingType: 'prepaid' };

function setUp(auth0Enabled: 'true' | 'false' = 'false') {
  const open = vi.fn(async (_account: UserAccount, _wanted?: object): Promise<boolean | undefined> => true);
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
  open.mockImplementation(async () => {
    expect(utils.isDeeplinkInprogress()).toBe(true);
    return true;
  });
  expect(await links.openKept([line])).toBe(true);
  expect(await links.openKept([line])).toBe(false);
  expect(open).toHaveBeenCalledExactlyOnceWith(line, { tab: 'consumos' });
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

describe('The way back from a payment’s outside page', () => {
  const back = '/status_nm/mobile/topups/subscribers/701/po/4711';
  const returned = { accountNumber: '701', purchaseOrderId: '4711', kind: 'topups', method: 'Async_NorvoMoney' };

  function setUpReturn() {
    const open = vi.fn(async (_payment: object, _accounts: unknown) => true);
    TestBed.configureTestingModule({ providers: [{ provide: PaymentReturnService, useValue: { open } }] });
    paymentTypeForDeeplink.set('Async_NorvoMoney');
    return { ...setUp(), open };
  }

  test('leads to the payment, and its code is written down nowhere', async () => {
    const { links, open } = setUpReturn();
    expect(links.receive(`${back}?code=secret`, true)).toBe('/mis-servicios');
    expect(JSON.stringify({ ...localStorage })).not.toContain('secret');
    await links.openKept([line]);
    expect(open).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ ...returned, norvoMoneyCode: 'secret' }), [
      line,
    ]);
    expect(await links.openKept([line])).toBe(false);
  });

  test('waits for the next sign-in when the session has ended, and for an account that can’t be opened yet', async () => {
    const { links, open } = setUpReturn();
    links.receive(back, true);
    localStorage.clear();
    TestBed.inject(SessionState).end();
    open.mockRejectedValueOnce({ status: 500 });
    await expect(links.openKept([line])).rejects.toEqual({ status: 500 });
    expect(await links.openKept([line])).toBe(true);
    expect(open).toHaveBeenLastCalledWith(expect.objectContaining(returned), [line]);
  });

  test('goes on after a session that ends while the payment is followed, until its end is known', () => {
    const { links } = setUpReturn();
    const payment = { ...returned, accountType: 'mobile', kind: 'topups', method: 'Async_NorvoMoney' } as const;
    links.follow(payment);
    TestBed.inject(SessionState).end();
    expect(deeplinkObject.get()?.path).toContain('4711');
    links.follow(undefined);
    TestBed.inject(SessionState).end();
    expect(deeplinkObject.get()).toBeUndefined();
  });
});

/*
 * Follows links from their arrival in receive() to the moment openKeptLink() opens them. A link
 * may have to wait for a sign-in, so the tests check what is stored meanwhile, what survives the
 * end of a session and when the link is used up. Account switching, navigation, sign-in and
 * payment pages are stubs, while DeepLinkService and the stored keys are real. Links with a
 * one-time token and return links of payments have their own groups, because they carry secrets
 * that must not be stored.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { describe, expect, test, vi } from 'vitest';
import { AccountSwitchService } from '../linked-accounts/account-switch.service';
import type { UserAccount } from '../records/account';
import { SessionState } from '../state/session-state';
import { MemoryStore, testSession } from '../session/testing/test-session';
import { auth0DeeplinkObject, deeplinkObject, idToken, paymentTypeForDeeplink } from '../storage/stored-keys';
import { NavigatorService } from '../ui/navigator.service';
import { DeepLinkService } from './deep-link.service';
import { LinkSignInService } from './link-sign-in.service';
import { PaymentReturnService } from './payment-return.service';

const line: UserAccount = { businessUnit: 'mobile', msisdn: '701', billingType: 'prepaid' };

function setUp(auth0Enabled: 'true' | 'false' = 'false') {
  // Resolves to true for an opened account. Tests override it with undefined for a session that
  // has ended, or with a rejection for a failed request.
  const open = vi.fn(async (_account: UserAccount, _wanted?: object): Promise<boolean | undefined> => true);
  const forward = vi.fn(async () => true);
  TestBed.configureTestingModule({
    providers: [
      ...testSession({ auth0Enabled }, new MemoryStore()),
      { provide: AccountSwitchService, useValue: { open } },
      { provide: NavigatorService, useValue: { forward } },
      { provide: TranslateService, useValue: {} },
    ],
  });
  return { open, forward, links: TestBed.inject(DeepLinkService) };
}

// The last column tells whether the link is stored for after the sign-in. Pages such as the
// sign-in and the dashboard lead somewhere but leave nothing to open later, and an unknown address
// gives undefined.
test.each([
  ['/mobile/billing', '/ingresar', '/mis-servicios', true],
  ['/profile', '/ingresar', '/perfil', true],
  ['/login', '/ingresar/correo', '/mis-servicios', false],
  ['/dashboard', '/ingresar', '/mis-servicios', false],
  ['/movil/facturacion', undefined, undefined, false],
])('the link %s opens %s when signed out and %s when signed in', (address, signedOut, signedIn, isKept) => {
  const { links } = setUp();
  expect(links.receive(address, false)).toBe(signedOut);
  // Must be checked before the second receive(), which handles the same address for a signed-in
  // user.
  expect(deeplinkObject.get() !== undefined).toBe(isKept);
  expect(links.receive(address, true)).toBe(signedIn);
});

test('opens a kept link once, covers the app meanwhile and stores no token', async () => {
  // With Auth0 enabled, the link is stored under a key of its own. Of the query, `msisdn=701` is
  // kept and `ott` is removed.
  const { links, open } = setUp('true');
  links.receive('/mobile/consumptions?ott=secret&msisdn=701', false);
  expect(auth0DeeplinkObject.get()).toEqual({
    host: '',
    path: '/mobile/consumptions',
    url: '',
    queryString: 'msisdn=701',
  });
  // Checks the spinner from inside the call, because it is gone again once openKeptLink() has
  // returned.
  open.mockImplementation(async () => {
    expect(links.isOpeningLink()).toBe(true);
    return true;
  });
  expect(await links.openKeptLink([line])).toBe(true);
  expect(await links.openKeptLink([line])).toBe(false);
  expect(open).toHaveBeenCalledExactlyOnceWith(line, { tab: 'consumos' });
  expect(links.isOpeningLink()).toBe(false);
});

test('removes the spinner that covers the app when the account of a link can’t be opened', async () => {
  const { links, open } = setUp();
  links.receive('/mobile/consumptions', false);
  open.mockRejectedValue({ status: 500 });
  // The error must still reach the caller; removing the spinner doesn't swallow it.
  await expect(links.openKeptLink([line])).rejects.toEqual({ status: 500 });
  expect(links.isOpeningLink()).toBe(false);
});

// The list contains just one prepaid line, so a billing page, a home page and an address on
// another host all find nothing to open.
test.each(['/mobile/billing', '/home/billing', 'https://other.test/mobile/consumptions'])(
  'opens no page for %s, which a prepaid line can’t follow',
  async (path) => {
    const { links, open, forward } = setUp();
    // Writes the stored link directly, so that openKeptLink() has to reject it without the help of
    // receive().
    deeplinkObject.set({ host: '', path, url: '', queryString: '' });
    expect(await links.openKeptLink([line])).toBe(false);
    expect(open).not.toHaveBeenCalled();
    expect(forward).not.toHaveBeenCalled();
  },
);

test('opens a link after the next sign-in when the session ended meanwhile', async () => {
  const { links, open } = setUp();
  links.receive('/mobile/consumptions', true);
  open.mockImplementationOnce(async () => {
    // Clears the storage before the session ends, so the link can't simply be read back from
    // there.
    localStorage.clear();
    TestBed.inject(SessionState).end();
    return undefined;
  });
  // The interrupted attempt also returns true. The link is then opened by the second call and is
  // used up by the third.
  expect(await links.openKeptLink([line])).toBe(true);
  expect(await links.openKeptLink([line])).toBe(true);
  expect(open).toHaveBeenCalledTimes(2);
  expect(await links.openKeptLink([line])).toBe(false);
});

test('after a link has failed to open, drops it as soon as the user opens another page', async () => {
  const { links, open } = setUp();
  links.receive('/mobile/consumptions', false);
  open.mockRejectedValueOnce({ status: 500 });
  await expect(links.openKeptLink([line])).rejects.toEqual({ status: 500 });
  links.dropWaitingLink();
  // Only the first call of `open` is rejected. If the link were still waiting, this attempt would
  // succeed and return true.
  expect(await links.openKeptLink([line])).toBe(false);
});

test('the latest link wins, and the result of an older one changes nothing', async () => {
  const { links, open } = setUp();
  links.receive('/mobile/consumptions', true);
  // Holds the resolver of the older attempt, so that the test decides when that attempt ends.
  let end: (isOpen: boolean) => void = () => undefined;
  open.mockImplementationOnce(() => new Promise((done) => (end = done)));
  const older = links.openKeptLink([line]);
  // `end` is assigned when `open` is called. Without this wait, end(true) could run the empty
  // placeholder and the older attempt would never finish.
  await vi.waitFor(() => expect(open).toHaveBeenCalled());
  links.receive('/mobile/services?msisdn=701', true);
  const newer = links.openKeptLink([line]);
  expect(links.isOpeningLink()).toBe(true);
  // Ends the older attempt after the newer link has arrived. It must neither remove the newer link
  // nor be opened a second time.
  end(true);
  expect(await Promise.all([older, newer])).toEqual([true, true]);
  expect(open.mock.calls.map(([, wanted]) => wanted)).toEqual([{ tab: 'consumos' }, { tab: 'servicios' }]);
  expect([links.isOpeningLink(), deeplinkObject.get()]).toEqual([false, undefined]);
});

describe('a link with a one-time token', () => {
  // The token ends in a plus sign, which the usual decoding of query strings turns into a space.
  // The sign-in below expects it unchanged.
  const address = '/mobile/consumptions?username=ana&ott=secret+';

  // Call this instead of setUp(), not after it: the provider must be registered before setUp()
  // injects the first service, since TestBed can't be configured after that.
  function setUpSignIn(maySignIn: boolean) {
    const signIn = vi.fn(async (_token: object) => void idToken.set('new'));
    const showFailure = vi.fn(async () => undefined);
    const service = { maySignIn: async () => maySignIn, signIn, showFailure };
    TestBed.configureTestingModule({ providers: [{ provide: LinkSignInService, useValue: service }] });
    return { ...setUp(), signIn, showFailure };
  }

  test('signs in once, however often it is opened, and stores its token nowhere', async () => {
    const { links, open, signIn } = setUpSignIn(true);
    expect(links.receive(address, false)).toBe('/ingresar');
    // Opens the same link again while the first sign-in is still running, which must not spend the
    // token twice.
    links.receive(address, false);
    expect(links.isOpeningLink()).toBe(true);
    expect(JSON.stringify({ ...localStorage })).not.toContain('secret');
    await vi.waitFor(() => expect(idToken.get()).toBe('new'));
    expect(signIn).toHaveBeenCalledExactlyOnceWith({ username: 'ana', ott: 'secret+', isRemembered: false });
    expect(await links.openKeptLink([line])).toBe(true);
    expect(open).toHaveBeenCalledOnce();
    expect(links.isOpeningLink()).toBe(false);
  });

  test('leaves the user in their own session, unless that has expired', async () => {
    idToken.set('own');
    const { links, signIn } = setUpSignIn(false);
    links.receive(address, true);
    // Leaves time for a sign-in to start by mistake; without the pause, the next check could pass
    // too early.
    await new Promise((done) => setTimeout(done, 20));
    expect(signIn).not.toHaveBeenCalled();
    // The token is held back while the user has a session, and is used when a new sign-in is
    // requested. It works once, so the second call returns false.
    expect(await links.signInAnew()).toBe(true);
    expect(signIn).toHaveBeenCalledOnce();
    expect(await links.signInAnew()).toBe(false);
  });

  test('drops the token once a back end has accepted the user’s own session', async () => {
    idToken.set('own');
    const { links, signIn } = setUpSignIn(false);
    links.receive(address, true);
    // An accepted session makes the token unnecessary, so signInAnew() has nothing left to use.
    links.confirmSession();
    expect(await links.signInAnew()).toBe(false);
    expect(signIn).not.toHaveBeenCalled();
  });

  test('shows why the sign-in failed, and keeps its page for the next sign-in', async () => {
    const { links, signIn, showFailure } = setUpSignIn(true);
    signIn.mockRejectedValue({ status: 401 });
    links.receive(address, false);
    // The spinner must go even though the sign-in failed, or it would cover the message.
    await vi.waitFor(() => expect(links.isOpeningLink()).toBe(false));
    expect(showFailure).toHaveBeenCalledExactlyOnceWith({ status: 401 });
    expect(await links.openKeptLink([line])).toBe(true);
  });
});

describe('the return link of a payment', () => {
  const back = '/status_nm/mobile/topups/subscribers/701/po/4711';
  // The account number 701, the order 4711 and the kind "topups" come from the address. The method
  // isn't in it: setUpReturn() stores it beforehand, as it would be when the payment starts.
  const returned = { accountNumber: '701', purchaseOrderId: '4711', kind: 'topups', method: 'Async_NorvoMoney' };

  function setUpReturn() {
    const open = vi.fn(async (_payment: object, _accounts: unknown) => true);
    TestBed.configureTestingModule({ providers: [{ provide: PaymentReturnService, useValue: { open } }] });
    paymentTypeForDeeplink.set('Async_NorvoMoney');
    // The payment's `open` replaces the one from setUp(), so the tests of this group watch
    // payments and not account switches.
    return { ...setUp(), open };
  }

  test('opens the payment, and its code is never stored', async () => {
    const { links, open } = setUpReturn();
    expect(links.receive(`${back}?code=secret`, true)).toBe('/mis-servicios');
    expect(JSON.stringify({ ...localStorage })).not.toContain('secret');
    await links.openKeptLink([line]);
    // The code reaches the payment page even though it was never in the storage, so it has to be
    // passed on in memory.
    expect(open).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ ...returned, norvoMoneyCode: 'secret' }), [
      line,
    ]);
    expect(await links.openKeptLink([line])).toBe(false);
  });

  test('is kept until it has opened the payment, even if the session ends or the first attempt fails', async () => {
    const { links, open } = setUpReturn();
    links.receive(back, true);
    localStorage.clear();
    TestBed.inject(SessionState).end();
    // Combines both interruptions: the storage is emptied by the end of the session, and then the
    // first attempt fails. The link must still be there for the second.
    open.mockRejectedValueOnce({ status: 500 });
    await expect(links.openKeptLink([line])).rejects.toEqual({ status: 500 });
    expect(await links.openKeptLink([line])).toBe(true);
    expect(open).toHaveBeenLastCalledWith(expect.objectContaining(returned), [line]);
  });

  test('opens the payment again after the next sign-in if the session ended before the outcome was known', async () => {
    const { links, open } = setUpReturn();
    const payment = { ...returned, accountType: 'mobile', kind: 'topups', method: 'Async_NorvoMoney' } as const;
    // No link is received here. The payment that the user is following is enough to count as a
    // link to its order.
    links.setFollowedPayment(payment);
    expect(links.hasLinkToOrder(payment.purchaseOrderId)).toBe(true);
    // End the session twice, because another browser tab may also end it.
    TestBed.inject(SessionState).end();
    TestBed.inject(SessionState).end();
    // The payment is not written to the stored link when the session ends, yet the next call must
    // open it.
    expect(deeplinkObject.get()).toBeUndefined();
    expect(await links.openKeptLink([line])).toBe(true);
    expect(open).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(returned), [line]);
    // Once the payment is no longer followed, the end of a session leaves nothing to open.
    links.setFollowedPayment(undefined);
    TestBed.inject(SessionState).end();
    expect(await links.openKeptLink([line])).toBe(false);
  });
});

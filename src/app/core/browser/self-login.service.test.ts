import { TestBed } from '@angular/core/testing';
import { md } from 'node-forge';
import { afterEach, expect, test, vi } from 'vitest';
import { DataService } from '../state/data.service';
import { userUUID } from '../storage/stored-keys';
import { SelfLoginService } from './self-login.service';
import { android, setUpDevice, web } from './testing/device';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test.each([
  ['ana+1@norvo.example', 'ana+1@norvo.example', '&email=ana%2B1%40norvo.example'],
  [undefined, '', ''],
])('opens the shop at a signed web address with the user’s e-mail: %s', async (email, signedEmail, emailQuery) => {
  vi.useFakeTimers({ now: new Date('2026-02-28T10:00:00.500Z'), toFake: ['Date'] });
  const device = setUpDevice({ ...android, selfLoginBaseUrl: 'https://shop.example/in?', selfLoginSalt: 'salt-ñ' });
  device.records.set('user_email', email);
  userUUID.set('user-1');
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn: '50760001111' });

  await TestBed.inject(SelfLoginService).openNorvoSHAUrl('Recarga', '/prepago/resumen');

  const signed = `mobile507600011112026-03-01T10:00:00ZnorvoShop${signedEmail}user-1salt-ñ`;
  const hash = md.sha256.create().update(signed, 'utf8').digest().toHex();
  expect(device.open).toHaveBeenCalledWith(
    `https://shop.example/in?businessUnit=mobile&accountID=50760001111&hash=${hash}&appID=norvoShop` +
      `&sub=user-1&exp=2026-03-01T10:00:00Z&redirect=/prepago/resumen${emailQuery}`,
    expect.objectContaining({ title: 'Recarga' }),
  );
});

test.each([false, true])(
  'opens its window directly after the tap, because browsers block it later (blocked: %s)',
  async (isBlocked) => {
    const page = { opener: window, location: { assign: vi.fn() }, close: vi.fn() };
    const open = vi.spyOn(window, 'open').mockReturnValue(isBlocked ? null : (page as unknown as Window));
    const device = setUpDevice({ ...web, selfLoginBaseUrl: 'https://shop.example/in?' });
    const opened = TestBed.inject(SelfLoginService).openNorvoSHAUrl('Recarga', '/prepago/resumen');
    expect(open).toHaveBeenCalledOnce();
    expect(page.location.assign).not.toHaveBeenCalled();
    await opened;
    const address = expect.stringMatching(/^https:\/\/shop\.example\/in\?/);
    if (isBlocked) return expect(device.open).toHaveBeenCalledWith(address, expect.anything());
    expect(page.location.assign).toHaveBeenCalledWith(address);
    expect(page.opener).toBeNull();
  },
);

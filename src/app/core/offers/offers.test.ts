/*
 * Drives `AvailableOffersService` with HTTP answers that are held back, to check what a caller
 * gets when requests overlap, when the selection changes during loading, or when the back end
 * fails. Each test starts a load, takes its pending request, and then decides when and how to
 * answer it. An outdated load resolves to undefined, whereas the failure of a current one rejects.
 */
import { TestBed } from '@angular/core/testing';
import { describe, expect, test } from 'vitest';
import { homeAccount, testApi } from '../api/testing/test-api';
import { DataService } from '../state/data.service';
import { PurchaseStateService } from '../state/purchase-state.service';
import { AvailableOffersService } from './available-offers.service';

const offersOf = (label: string) => ({ data: { sections: [{ class: 'internet', label }] } });

function loader() {
  const api = testApi();
  const purchase = TestBed.inject(PurchaseStateService);
  const load = () => TestBed.inject(AvailableOffersService).initilizeAvailableOffersData('50588001122');
  // `match` also removes what it finds from the open requests, so call `next` after each `load`:
  // two loads before one `next` would lose the second request.
  return { ...api, purchase, load, next: () => api.http.match(() => true)[0] };
}

describe('available offers', () => {
  test('are returned, and the name of their first section is stored for analytics', async () => {
    const { load, next, purchase, tracking } = loader();
    const loaded = load();
    next().flush(offersOf('Internet'));
    expect(await loaded).toEqual(offersOf('Internet'));
    expect(purchase.comprasTabName()).toBe('Internet');
    expect(tracking.sendOwedProductList).toHaveBeenCalledOnce();
  });

  test.each([200, 500])('are ignored if a later request has been answered first, with status %i', async (status) => {
    const { load, next } = loader();
    const early = load();
    const earlyRequest = next();
    const late = load();
    next().flush(offersOf('new'));
    // The later load has its answer by now, so even status 500 must resolve the early load to
    // undefined instead of rejecting it.
    earlyRequest.flush(offersOf('old'), { status, statusText: 'any' });
    expect([await early, await late]).toEqual([undefined, offersOf('new')]);
  });

  test.each([
    ['account', () => TestBed.inject(DataService).selectedAccount.set(homeAccount)],
    ['other line', () => TestBed.inject(PurchaseStateService).setOtherLine('50577001122')],
  ])('are ignored once the %s has changed', async (_, change) => {
    const { load, next } = loader();
    const loaded = load();
    // Taken before the change, so that the answer belongs to the request for the old selection.
    const request = next();
    change();
    request.flush(offersOf('old'));
    expect(await loaded).toBeUndefined();
  });

  test('reject with a text for the customer if the offers can’t be loaded', async () => {
    const { load, next } = loader();
    const loaded = load();
    next().flush(null, { status: 500, statusText: 'Error' });
    await expect(loaded).rejects.toMatchObject({
      error: { status: 500 },
      errorMsg: 'text of ERROR_MESSAGES.AVAILABLE_OFFERS',
    });
  });
});

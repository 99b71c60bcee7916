/*
 * Runs purchases through the real services against a simulated HTTP back end. The first test
 * compares what the customer is told with the analytics events and the paid mark that each answer
 * leaves behind. The second follows a package from the list into the body of the purchase request.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { OffersApiService } from '@core/api/offers-api.service';
import { testApi } from '@core/api/testing/test-api';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { groupsOf } from './additional-packages';
import { InternetPackagePurchaseService } from './internet-package-purchase.service';

/**
 * The service joins the two translated lines of the pending message with `<br>`.
 */
const underWay = 'text of SUMMARY.PRIMARYWARNINGTITLE1<br>text of SUMMARY.SECONDARYWARNINGTITLE1';

// A null body counts as an answer without a status, and a 504 doesn't say whether the line was
// charged. Both end as `warning`, with neither `Order Completed` nor `Order Failed`, so `Checkout
// Started` remains the last event.
test.each([
  ['charged', 200, { status: 1 }, 'success', 'Compra realizada con éxito.', 'Order Completed'],
  ['refused', 200, { status: 0 }, 'failed', expect.stringContaining('saldo suficiente'), 'Order Failed'],
  ['refused with a reason', 400, { message: 'Línea suspendida' }, 'failed', 'Línea suspendida', 'Order Failed'],
  ['answered with an empty body', 200, null, 'warning', underWay, 'Checkout Started'],
  ['lost in a gateway timeout', 504, null, 'warning', underWay, 'Checkout Started'],
])('reports the outcome of a purchase that is %s', async (_, status, body, outcome, message, lastEvent) => {
  const { http, tracking } = testApi({ countryCode: 'CO' });
  const end = TestBed.inject(InternetPackagePurchaseService).buy({ packageId: 'A1', name: 'Extra' });
  const sent = http.expectOne('https://cms/nol/addons/50588001122/A1?_format=json');
  sent.flush(body, { status, statusText: 'any' });
  expect(await end).toEqual({ outcome, message });
  const events = tracking.segmentTrack.mock.calls.map(([event]) => event);
  // `Server Response Failed` isn't sent by the purchase service, so it is left out when looking
  // for that service's last event.
  expect(events.filter((event) => event !== 'Server Response Failed').at(-1)).toBe(lastEvent);
  // Setting `paidAt` makes the widgets load again, which is needed after each purchase that has not failed.
  expect(TestBed.inject(PurchaseStateService).paidAt() !== undefined).toBe(outcome !== 'failed');
});

test('sends the fields of a package with the types that the back end used for them', async () => {
  const { http } = testApi({ countryCode: 'GT' });
  const listed = TestBed.inject(OffersApiService).getInternetPackages();
  const item = { packageId: 7, name: 'Extra', recurrencyType: 1, category: 4, recurrentFee: 5, price: '5.00' };
  http.expectOne(({ method }) => method === 'GET').flush({ products: [{ nombre: 'Día', paquetes: [item] }] });
  const [{ packages }] = groupsOf((await listed) ?? {}, 'GT');
  // The result isn't awaited because the POST is never answered here. The check below needs only
  // the request, which has to go out before `buy` first waits.
  void TestBed.inject(InternetPackagePurchaseService).buy(packages[0].item);
  const { request } = http.expectOne(({ method }) => method === 'POST');
  // The id 7 must stay a number, as must `type` and `category`, while `price` stays the text
  // `5.00`.
  expect(request.body).toEqual({ paqueteId: 7, type: 1, category: 4, paqueteName: 'Extra', price: '5.00' });
});

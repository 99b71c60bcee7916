import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { testApi } from '@core/api/testing/test-api';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { InternetPackagePurchaseService } from './internet-package-purchase.service';

const underWay = 'text of SUMMARY.PRIMARYWARNINGTITLE1<br>text of SUMMARY.SECONDARYWARNINGTITLE1';

test.each([
  ['charged', 200, { status: 1 }, 'success', 'Compra realizada con éxito.', 'Order Completed'],
  ['refused', 200, { status: 0 }, 'failed', expect.stringContaining('saldo suficiente'), 'Order Failed'],
  ['refused with a reason', 400, { message: 'Línea suspendida' }, 'failed', 'Línea suspendida', 'Order Failed'],
  ['answered with nothing', 200, null, 'warning', underWay, 'Checkout Started'],
  ['lost on its way', 504, null, 'warning', underWay, 'Checkout Started'],
])('a purchase that is %s', async (_, status, body, outcome, message, lastEvent) => {
  const { http, tracking } = testApi({ countryCode: 'CO' });
  const end = TestBed.inject(InternetPackagePurchaseService).buy({ packageId: 'A1', name: 'Extra' });
  const sent = http.expectOne('https://cms/nol/addons/50588001122/A1?_format=json');
  expect(sent.request.cache).toBe('no-store');
  sent.flush(body, { status, statusText: 'any' });
  expect(await end).toEqual({ outcome, message });
  const events = tracking.segmentTrack.mock.calls.map(([event]) => event);
  expect(events.filter((event) => event !== 'Server Response Failed').at(-1)).toBe(lastEvent);
  // What it changed is loaded again.
  expect(TestBed.inject(PurchaseStateService).paidAt() !== undefined).toBe(outcome !== 'failed');
});

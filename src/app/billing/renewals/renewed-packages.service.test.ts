/*
 * Checks how `RenewedPackagesService.remove` settles if the answer to the removal is lost, with
 * stubs in place of the API and the tracking.
 */
import { TestBed } from '@angular/core/testing';
import { TrackingService } from '@core/analytics/tracking.service';
import { RenewalsApiService } from '@core/api/renewals-api.service';
import { PurchaseOrdersService } from '@core/payment-flow/purchase-orders.service';
import { expect, test, vi } from 'vitest';
import { RenewedPackagesService } from './renewed-packages.service';

// The last column is the expected end: an empty text for success, or "failure" for a rejection.
test.each([
  ['stopped', 'the back end no longer lists it', [], ''],
  ['still active', 'the back end still lists it', [{ id: { value: 'R-1' } }], 'failure'],
])('reports a renewal as %s after a lost answer if %s', async (_, __, enrollments, end) => {
  const api = {
    // Angular's HTTP client uses the status 0 if no response was received.
    removeRenewal: () => Promise.reject({ status: 0 }),
    getRenewedPackages: async () => ({ data: { enrollments } }),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: RenewalsApiService, useValue: api },
      { provide: PurchaseOrdersService, useValue: {} },
      { provide: TrackingService, useValue: { purchasesJourney: vi.fn(), segmentTrack: vi.fn() } },
    ],
  });
  const removal = TestBed.inject(RenewedPackagesService).remove({ id: { value: 'R-1' } });
  // `catch` turns a rejection into a plain value, so one assertion covers both rows.
  expect(await removal.catch(() => 'failure')).toBe(end);
});

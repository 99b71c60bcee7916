import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { SurveyService } from '@core/analytics/survey.service';
import type { Properties } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import type { CountryCode } from '@core/names/countries';
import type { OfferProduct } from '@core/records/offers';
import { DataService } from '@core/state/data.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { OfferReports } from './offer-reports.service';

function reportOf(countryCode: CountryCode, msisdn: string, price: OfferProduct['price'], otherNumber?: string) {
  const segmentTrack = vi.fn<(event: string, fields: Properties) => void>();
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { countryCode, appVersion: '4.0.0' } },
      { provide: SurveyService, useValue: { set: vi.fn() } },
      { provide: TrackingService, useValue: { segmentTrack, purchasesJourney: () => 'purchases' } },
    ],
  });
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn, billingType: 'PRE' });
  TestBed.inject(PurchaseStateService).setOtherLine(otherNumber);
  const offerName = { value: 'one', formattedValue: 'Internet 1 GB' };
  TestBed.inject(OfferReports).chosen({ offerId: { formattedValue: '1001' }, offerName, price }, 'Paquetes diarios');
  const [event, fields] = segmentTrack.mock.calls[0];
  expect(event).toBe('Product Clicked');
  return fields;
}

test('reports a chosen offer with its line and the first of its prices', () => {
  expect(reportOf('PA', '61110001', { value: [{ amount: 1.5 }, { amount: 3 }] })).toMatchObject({
    journey: 'purchases',
    plan_type: 'PRE',
    plan_id: '61110001',
    product_id: '1001',
    product_name: 'Internet 1 GB',
    product_price: 1.5,
    product_label: 'Paquetes diarios',
    destination_msisdn: '61110001',
    destination_options: 'Self',
  });
});

test('in Guatemala, reports the only price of a chosen offer, and both lines’ numbers with the country code', () => {
  expect(reportOf('GT', '55512101', { value: 8 }, '50255512301')).toMatchObject({
    plan_id: '50255512101',
    product_price: 8,
    destination_msisdn: '50255512301',
  });
});

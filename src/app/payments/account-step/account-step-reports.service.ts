import { Injectable, inject } from '@angular/core';
import { getJourneyForSegmentTrack, orderJourney } from '@core/analytics/journeys';
import { fieldsOf } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import type { PaymentMethodCode } from '@core/names/payments';
import { PurchaseStateService } from '@core/session/purchase-state.service';

const subscriptions = getJourneyForSegmentTrack('subscriptions');

@Injectable({ providedIn: 'root' })
export class AccountStepReportsService {
  private readonly purchase = inject(PurchaseStateService);
  private readonly tracking = inject(TrackingService);

  loaded(): void {
    this.tracking.segmentTrack('Payment Subscription Form Loaded', [subscriptions]);
  }

  submitted(msisdn: string): void {
    this.tracking.segmentTrack('Payment Subscription Form Submitted', [
      subscriptions,
      { field: 'msisdn', value: msisdn },
    ]);
  }

  /** What becomes of the account that pays. */
  account(
    event: 'Payment Account Selected' | 'Payment Account Added' | 'Payment Info Submitted',
    payment_method: PaymentMethodCode,
    payment_account: string,
  ): void {
    const journey = orderJourney(this.purchase);
    this.tracking.segmentTrack(event, fieldsOf({ payment_account, payment_method, journey }));
  }
}

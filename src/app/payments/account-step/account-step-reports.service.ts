import { Injectable, inject } from '@angular/core';
import { EngagementService } from '@core/analytics/engagement.service';
import { orderJourney } from '@core/analytics/journeys';
import { NeverFails } from '@core/analytics/never-fails';
import { TrackingService } from '@core/analytics/tracking.service';
import type { PaymentMethodCode } from '@core/names/payments';
import type { PaymentConfirmation } from '@core/payment-flow/hand-overs';
import type { BackendAction } from '@core/records/backend';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { OrderReportsService } from '../order/order-reports.service';

/** Sends the analytics events of the pages on which a paying account is chosen, entered or confirmed. */
@Injectable({ providedIn: 'root' })
@NeverFails
export class AccountStepReportsService {
  private readonly engagement = inject(EngagementService);
  private readonly orders = inject(OrderReportsService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly tracking = inject(TrackingService);

  /**
   * Sends an analytics event with the journey "subscriptions". Payments from an account at a bank or wallet use it,
   * too.
   */
  track(event: string, properties: Record<string, string> = {}): void {
    this.tracking.segmentTrack(event, { journey: 'subscriptions', ...properties });
  }

  /** Reports to analytics that the paying account was selected, added or submitted. */
  account(
    event: 'Payment Account Selected' | 'Payment Account Added' | 'Payment Info Submitted',
    payment_method: PaymentMethodCode,
    payment_account: string,
  ): void {
    const journey = orderJourney(this.purchase);
    this.tracking.segmentTrack(event, { payment_account, payment_method, journey });
  }

  linkOpened(link: BackendAction | null | undefined): void {
    this.track('Link Clicked');
    const { url: link_url, label: flag } = link ?? {};
    this.tracking.segmentTrack('Link Clicked', { journey: 'links clicked', link_url, flag });
  }

  /** Reports to analytics how far the user is with a payment that they accept in another app. */
  payment(
    event: 'Payment in Progress Loaded' | 'Payment Completed Clicked',
    { payment, method }: PaymentConfirmation,
  ): void {
    const reported = { payment, method };
    const order = this.orders.getAddOnPropOrderDetails(reported);
    this.tracking.callSegmentWithCommonProp(event, this.orders.getSegmentInfoObject(reported), order);
    this.engagement.callAppboyEvent(`Braze ${event}`);
  }
}

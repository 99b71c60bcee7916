/*
 * Turns the steps of a top-up into analytics events: the card appears, an amount is chosen, a
 * printed code is scanned or entered. The receiving line is read when an event is sent, so it is
 * the one chosen at that moment. Events for scans and codes share one private method, which adds
 * the balance, the currency and the line.
 */
import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CountryService } from '@core/accounts/country.service';
import { EngagementService } from '@core/analytics/engagement.service';
import { NeverFails } from '@core/analytics/never-fails';
import { SegmentService } from '@core/analytics/segment.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { DataEventsService } from '@core/events/data-events.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { ReceivingLine } from './receiving-line';

/** Sends the analytics events of the widget for top-ups. */
@Injectable()
@NeverFails
export class TopUpReports {
  private readonly country = inject(CountryService);
  private readonly engagement = inject(EngagementService);
  private readonly line = inject(ReceivingLine);
  private readonly purchase = inject(PurchaseStateService);
  private readonly segment = inject(SegmentService);
  private readonly tracking = inject(TrackingService);
  private readonly version = inject(SETTINGS).appVersion;
  /**
   * Undefined until the first balance event arrives.
   */
  private readonly balance = toSignal(inject(DataEventsService).getDataEvent('coreBalanceDataSegment'));

  /**
   * The number is sent only if the purchase is for someone else; otherwise it is null.
   */
  cardShown(): void {
    const isForOther = this.purchase.isJourneyThirdPurchases();
    const properties = {
      journey: isForOther ? 'third_purchases' : 'purchases',
      version: this.version,
      ...this.tracking.getB2BSegmentProperties(),
      destination_msisdn: isForOther ? this.line.number() : null,
    };
    this.segment.setTracking({ event: 'Topup Clicked', properties });
    this.engagement.callAppboyEvent('Braze Topup Clicked');
  }

  /**
   * The page's journey decides the form of the number, either full or as the card shows it, such
   * as 50761110001 or 61110001. Whether it is 'Other' or 'Self' depends on the line chosen in the
   * widget instead.
   */
  amountChosen(amount: number | string): void {
    const isForOther = this.purchase.isJourneyThirdPurchases();
    this.tracking.callSegmentWithCommonProp(
      'Product Clicked',
      { amount, product_price: amount },
      {
        currency: this.country.getCurrencyCode(),
        destination_msisdn: isForOther ? this.line.number() : this.line.label(),
        destination_options: this.line.other() ? 'Other' : 'Self',
      },
    );
  }

  scanned(outcome: 'Attempted' | 'Succeeded ' | 'Cancelled ' | 'Failed'): void {
    this.callSegment(`Scan ${outcome}`);
  }

  /**
   * One entered code counts as both the start and the attempt of a checkout, in this order.
   */
  codeEntered(): void {
    const checkout = { checkout_method: 'payment', payment_method_suggested: 'not_available' };
    this.callSegment('Checkout Started', checkout);
    this.callSegment('Checkout Attempted', checkout);
  }

  private callSegment(event: string, more: Record<string, string> = {}): void {
    // The check for null keeps a balance of 0 as 0, while an unknown balance is sent as null.
    const balance = this.balance();
    this.tracking.callSegmentWithCommonProp(
      event,
      { core_balance: balance == null ? null : Number(balance) },
      { currency: this.country.getCurrencyCode(), destination_msisdn: this.line.label(), ...more },
    );
  }
}

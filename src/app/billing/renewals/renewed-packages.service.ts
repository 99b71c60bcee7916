import { Injectable, inject } from '@angular/core';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import type { Properties } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import { hadNoEffect, removalText } from '@core/api/verdict';
import { RenewalsApiService } from '@core/api/renewals-api.service';
import { listOf } from '@core/format/values';
import { PurchaseOrdersService } from '@core/payment-flow/purchase-orders.service';
import type { OfferProduct } from '@core/records/offers';
import type { RenewedPackage } from '@core/records/renewals';

/** Stops the renewal of packages that renew themselves, or buys such a package again with another card. */
@Injectable({ providedIn: 'root' })
export class RenewedPackagesService {
  private readonly api = inject(RenewalsApiService);
  private readonly orders = inject(PurchaseOrdersService);
  private readonly tracking = inject(TrackingService);

  /** Buys the package again with another card, which also pays the later renewals. */
  renewAutoPack({ paymentMethod, offerId, offerName, amount: price }: RenewedPackage): Promise<void> {
    return this.orders.continueRenewAutoPack(
      paymentMethod?.value ?? 'creditCard',
      paymentMethod?.formattedValue ?? '',
      offerId?.value ?? '',
      { offerName, price: price as OfferProduct['price'] },
    );
  }

  /**
   * Stops the renewal. Returns the text to show, or undefined if the session has ended meanwhile. Rejects if the
   * package still renews itself.
   */
  async remove({ id }: RenewedPackage): Promise<string | undefined> {
    const enrollment = id?.value ?? '';
    this.report('Recurring Purchases Deactivation Clicked', { automatic_payment_enabled: true });
    let text = '';
    try {
      const answer = await this.api.removeRenewal(enrollment);
      if (!answer) return undefined;
      text = removalText(answer);
    } catch (failure) {
      // If the back end hasn't answered, the list of packages tells whether the renewal has stopped.
      if (hadNoEffect(failure) || (await this.isListed(enrollment))) {
        this.report('Recurring Purchases Deactivation Failed', getErrorSegmentObject(failure));
        throw failure;
      }
    }
    this.report('Recurring Purchases Deactivation Succeeded', { automatic_payment_enabled: false });
    return text;
  }

  report(event: string, fields: Properties = {}): void {
    const journey = this.tracking.purchasesJourney(true);
    this.tracking.segmentTrack(event, { ...fields, journey });
  }

  private async isListed(enrollment: string): Promise<boolean> {
    const list = await this.api.getRenewedPackages();
    return listOf(list?.data?.enrollments).some(({ id }) => id?.value === enrollment);
  }
}

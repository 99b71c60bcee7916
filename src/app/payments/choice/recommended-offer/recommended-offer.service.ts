import { Injectable, inject } from '@angular/core';
import { OffersApiService } from '@core/api/offers-api.service';
import { TrackingService } from '@core/analytics/tracking.service';
import type { PackagePurchase } from '@core/payment/payment';
import type { RecommendedOffer } from '@core/records/offers';
import { ModalsService } from '@core/ui/modals.service';

/** Offers another package instead of the chosen one, once for each payment. The page provides this service. */
@Injectable()
export class RecommendedOfferService {
  private readonly api = inject(OffersApiService);
  private readonly modals = inject(ModalsService);
  private readonly tracking = inject(TrackingService);

  private isAsked = false;
  private answer?: RecommendedOffer;

  /**
   * Requests another package to offer while the details of the chosen one load. If the details arrive first, nothing is
   * offered.
   */
  ask(payment: PackagePurchase): void {
    if (this.isAsked || payment.isBestOffer) return;
    this.isAsked = true;
    this.api.getRecommendedOffer(payment).then(
      (answer) => (this.answer = answer),
      () => undefined,
    );
  }

  /** Offers the recommended package. Returns the payment for it if the customer takes it, otherwise undefined. */
  async offer(payment: PackagePurchase): Promise<PackagePurchase | undefined> {
    const { config, data } = this.answer ?? {};
    const { profiling } = data ?? {};
    this.answer = undefined;
    if (!profiling?.offerId?.value) return undefined;

    const offer = {
      product_id: profiling.offerId.value,
      product_name: profiling.description?.value,
      product_price: profiling.amount?.value,
      product_expiration: profiling.period?.formattedValue,
    };
    const isTaken = await this.modals.ask<boolean>({
      component: import('./recommended-offer.component').then((m) => m.RecommendedOfferComponent),
      componentProps: { config, data },
      cssClass: 'auto-height',
      htmlAttributes: { 'aria-label': config?.title?.value ?? 'Oferta' },
      shown: () => this.tracking.segmentTrack('Special Offer Displayed', offer),
    });
    if (isTaken === undefined) return undefined;
    const option_selected = isTaken ? 'purchase' : 'later';
    this.tracking.segmentTrack('Special Offer Option Selected', { ...offer, option_selected });
    if (!isTaken) return undefined;
    const { offerId, description, amount } = profiling;
    return { ...payment, packageInfo: { offerId, offerName: description, price: amount } };
  }
}

import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AccountsService } from '../accounts/accounts.service';
import { TrackingService } from '../analytics/tracking.service';
import { OffersApiService } from '../api/offers-api.service';
import { EventsService } from '../events/events.service';
import { listOf } from '../format/values';
import type { AvailableOffers } from '../records/offers';
import { PurchaseStateService } from '../state/purchase-state.service';

export class OffersFailure extends Error {
  constructor(
    /** Error with which the request for offers failed. */
    readonly error: unknown,
    /** Message that tells the customer that the offers could not be loaded. */
    readonly errorMsg: string,
  ) {
    super(errorMsg);
  }
}

/**
 * Loads the offers of the selected line, or of the other line that the customer buys for. `AccountOffersService` keeps
 * these offers.
 */
@Injectable({ providedIn: 'root' })
export class AvailableOffersService {
  private readonly api = inject(OffersApiService);
  private readonly accounts = inject(AccountsService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly tracking = inject(TrackingService);
  private readonly events = inject(EventsService);
  private readonly translate = inject(TranslateService);

  private loads = 0;

  /**
   * Loads the offers. Returns undefined if the answer is obsolete, because another request was sent, or another account
   * or line was chosen meanwhile. Rejects with an `OffersFailure`, unless the failure is obsolete, too.
   */
  async initilizeAvailableOffersData(subscriberId: string): Promise<AvailableOffers | undefined> {
    const load = ++this.loads;
    const target = this.purchase.thirdPartyPaymentNumber();
    const account = this.accounts.selectedAccountNumber();
    const counts = () =>
      load === this.loads &&
      target === this.purchase.thirdPartyPaymentNumber() &&
      account === this.accounts.selectedAccountNumber();

    const offers = await this.api.getAvaliableOffersList(subscriberId, target).catch((failure: unknown) => {
      if (counts()) throw this.failed(failure);
    });
    if (!offers || !counts()) return undefined;
    this.nameFirst(offers);
    return offers;
  }

  private failed(failure: unknown): OffersFailure {
    this.events.publish('hide_alert_component');
    return new OffersFailure(failure, this.translate.instant('ERROR_MESSAGES.AVAILABLE_OFFERS'));
  }

  /** Stores the name of the catalogue's first section for analytics. */
  private nameFirst(offers: AvailableOffers): void {
    const firstTab = listOf(offers.data?.sections)[0]?.label;
    if (!firstTab) return;
    this.purchase.setSection(firstTab);
    this.tracking.sendOwedProductList();
  }
}

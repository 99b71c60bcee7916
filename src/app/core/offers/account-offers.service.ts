import { Injectable, inject } from '@angular/core';
import { filter, merge } from 'rxjs';
import { AccountsService } from '../accounts/accounts.service';
import { DataEventsService } from '../events/data-events.service';
import { EventsService } from '../events/events.service';
import { PurchaseStateService } from '../session/purchase-state.service';
import { OffersRefreshService } from '../tabs/offers-refresh.service';
import { AvailableOffersService, OffersFailure } from './available-offers.service';

/** The offers of the selected account: loaded when it is opened, after a purchase, and every half hour. */
@Injectable({ providedIn: 'root' })
export class AccountOffersService {
  private readonly accounts = inject(AccountsService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly offers = inject(AvailableOffersService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly refresh = inject(OffersRefreshService);

  constructor() {
    merge(
      this.dataEvents.getDataEvent('refresh_compras_tab').pipe(filter((isDue) => isDue === true)),
      inject(EventsService).on('refresh_compras_tab'),
    )
      .pipe(filter(() => this.accounts.featureAll(['prepaid', 'postpaid', 'hybrid'])))
      .subscribe(() => void this.getAvailableOffers());
  }

  /** Never fails: the catalogue shows the text of a failure. */
  async getAvailableOffers(): Promise<void> {
    this.purchase.availableOfferCallStatus.set(true);
    const subscriber = this.accounts.getSubscriberId(this.accounts.selectedAccountNumber());
    try {
      const offers = await this.offers.initilizeAvailableOffersData(subscriber);
      if (offers) this.refresh.startAvailableOfferLoop();
    } catch (failure) {
      this.replace({ error: failure instanceof OffersFailure ? failure.errorMsg : String(failure) });
      this.refresh.stopAvailableOfferLoop();
    }
  }

  /** Another account is opened: the catalogue waits for its offers. */
  reset(): void {
    this.refresh.stopAvailableOfferLoop();
    this.purchase.availableOfferCallStatus.set(false);
    this.replace(undefined);
  }

  private replace(offers: { error: string } | undefined): void {
    this.purchase.availableOffersData.set(offers);
    this.dataEvents.setDataEvent('set_new_data_compras', true);
  }
}

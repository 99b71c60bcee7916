import { Injectable, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import { COMPRAS_REFRESH_DELAY } from '../names/limits';
import { PurchaseStateService } from '../state/purchase-state.service';
import { SessionState } from '../state/session-state';
import { AvailableOffersService, OffersFailure } from './available-offers.service';

/** The offers of the selected account: loaded when it is opened, after a purchase, and every half hour. */
@Injectable({ providedIn: 'root' })
export class AccountOffersService {
  private readonly accounts = inject(AccountsService);
  private readonly offers = inject(AvailableOffersService);
  private readonly purchase = inject(PurchaseStateService);
  private timer?: ReturnType<typeof setTimeout>;
  private loading?: Promise<void>;

  constructor() {
    inject(SessionState).onEnd(() => clearTimeout(this.timer));
  }

  /** Never fails: the catalogue shows the text of a failure. */
  getAvailableOffers(): Promise<void> {
    return (this.loading = this.load());
  }

  /** Resolves when the offers that were asked for last are there, or have failed. */
  whenLoaded(): Promise<void> {
    return this.loading ?? this.getAvailableOffers();
  }

  /** Another account or line is chosen: the catalogue waits for its offers. */
  reset(): void {
    clearTimeout(this.timer);
    this.loading = undefined;
    this.purchase.availableOfferCallStatus.set(false);
    this.purchase.availableOffersData.set(undefined);
  }

  /** What is shown holds no more: the catalogue waits for the new answer. */
  reload(): void {
    this.reset();
    void this.getAvailableOffers();
  }

  /** Buying for another line is over. */
  returnToOwnLine(): void {
    if (!this.purchase.thirdPartyPaymentNumber()) return;
    this.purchase.thirdPartyPaymentNumber.set(undefined);
    this.purchase.receiverNotice.set(undefined);
    this.reload();
  }

  /** What is shown may be old: it stays until the new answer is there. */
  refresh(): void {
    clearTimeout(this.timer);
    if (this.accounts.featureAll(['prepaid', 'postpaid', 'hybrid'])) void this.getAvailableOffers();
  }

  private async load(): Promise<void> {
    this.purchase.availableOfferCallStatus.set(true);
    const subscriber = this.accounts.getSubscriberId(this.accounts.selectedAccountNumber());
    try {
      const offers = await this.offers.initilizeAvailableOffersData(subscriber);
      if (!offers) return;
      clearTimeout(this.timer);
      this.timer = setTimeout(() => this.refresh(), COMPRAS_REFRESH_DELAY);
    } catch (failure) {
      clearTimeout(this.timer);
      const { errorMsg: error, error: reason } =
        failure instanceof OffersFailure ? failure : new OffersFailure(failure, String(failure));
      this.purchase.availableOffersData.set({ error, failure: reason });
    }
  }
}

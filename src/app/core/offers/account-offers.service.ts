import { Injectable, computed, inject } from '@angular/core';
import { NetworkInfo } from '@platform/device-info';
import { type Observable, type Subscription, debounceTime, filter, interval, merge, take } from 'rxjs';
import { AccountsService } from '../accounts/accounts.service';
import type { AvailableOffers } from '../records/offers';
import { PurchaseStateService } from '../state/purchase-state.service';
import { SessionState } from '../state/session-state';
import { isPageVisible } from '../ui/hide-page';
import { PageParts } from '../ui/page-parts';
import { pageReturns, whenOld } from '../ui/when-page-visible';
import { AvailableOffersService, OffersFailure } from './available-offers.service';

/** Milliseconds between two attempts to replace old offers while there is no connection. */
const PAUSE = 60_000;

/**
 * Loads and keeps the offers of the selected account: when it is opened, after a purchase, and every half hour while the
 * app is in sight.
 */
@Injectable({ providedIn: 'root' })
export class AccountOffersService {
  private readonly accounts = inject(AccountsService);
  private readonly loader = inject(AvailableOffersService);
  private readonly network = inject(NetworkInfo);
  private readonly parts = inject(PageParts);
  private readonly purchase = inject(PurchaseStateService);
  private readonly session = inject(SessionState);
  private aging?: Subscription;

  private readonly loading = this.session.value<Promise<void>>();
  private readonly answer = this.session.value<AvailableOffers | { error: string; failure?: unknown }>();
  private readonly notice = this.session.value<string>();
  /** Offers from the latest answer, or the error message if the request failed. */
  readonly offers = this.answer.asReadonly();
  /** True if offers have been requested for the current account and line. */
  readonly areRequested = computed(() => this.loading() !== undefined);

  constructor() {
    this.session.onEnd(() => this.aging?.unsubscribe());
  }

  /** Requests the offers. Never rejects, because the catalogue shows the error message of a failed request. */
  getAvailableOffers(): Promise<void> {
    const loading = this.load();
    this.loading.set(loading);
    return loading;
  }

  /** Resolves when the latest request for offers has succeeded or failed. Sends a request if there was none. */
  whenLoaded(): Promise<void> {
    return this.loading() ?? this.getAvailableOffers();
  }

  /** Discards the offers when another account or line is chosen. The catalogue then requests new ones. */
  reset(): void {
    this.aging?.unsubscribe();
    this.loading.set(undefined);
    this.answer.set(undefined);
  }

  /** Discards the offers and requests them again. The catalogue shows placeholders until they arrive. */
  reload(): void {
    this.reset();
    void this.getAvailableOffers();
  }

  /**
   * Discards the offers after another account was selected. Further purchases are for the new account, even if the
   * customer was buying for somebody else's line.
   */
  changeAccount(): void {
    this.purchase.setOtherLine(undefined);
    this.reset();
  }

  /**
   * Makes all further purchases apply to another line, and loads its offers. If they can't be loaded, rejects and
   * returns to the customer's own line.
   */
  async selectOtherLine(number: string): Promise<void> {
    this.purchase.setOtherLine(number);
    this.reset();
    const loading = this.ask();
    const settled = loading.then(
      () => undefined,
      () => undefined,
    );
    this.loading.set(settled);
    try {
      await loading;
    } catch (failure) {
      this.returnToOwnLine();
      throw failure;
    }
  }

  /** Stores the back end's message about the line that the customer buys for. The catalogue shows the message once. */
  setNotice(notice: string | undefined): void {
    this.notice.set(notice);
  }

  /**
   * Returns the back end's message about the line that the customer buys for, and clears it. An effect that calls this
   * method runs again for each new message.
   */
  consumeNotice(): string | undefined {
    const notice = this.notice();
    if (notice) this.notice.set(undefined);
    return notice;
  }

  /** Returns from buying for another line to the customer's own line, and loads its offers. */
  returnToOwnLine(): void {
    if (!this.purchase.thirdPartyPaymentNumber()) return;
    this.purchase.setOtherLine(undefined);
    this.notice.set(undefined);
    this.reload();
  }

  /** Requests the offers again. The old ones stay visible until the answer arrives. */
  refresh(): void {
    this.aging?.unsubscribe();
    if (this.accounts.featureAll(['prepaid', 'postpaid', 'hybrid'])) void this.getAvailableOffers();
  }

  private async load(): Promise<void> {
    try {
      if (!(await this.ask())) return;
      this.aging?.unsubscribe();
      this.aging = whenOld.subscribe(() => this.refresh());
    } catch (failure) {
      this.aging?.unsubscribe();
      const { errorMsg: error, error: reason } =
        failure instanceof OffersFailure ? failure : new OffersFailure(failure, String(failure));
      const old = this.answer();
      // Keep the old offers while there is no connection, because the customer may be typing the amount of a top-up.
      if (old && !('error' in old) && this.parts.missingReasonAfter(reason) === 'connection')
        this.aging = this.whenConnected().subscribe(() => this.refresh());
      else this.answer.set({ error, failure: reason });
    }
  }

  /** Emits once, when the customer can see the app and the connection may be back. */
  private whenConnected(): Observable<unknown> {
    return merge(this.network.changes, pageReturns, interval(PAUSE)).pipe(
      debounceTime(1000),
      filter(() => isPageVisible() && this.network.isOnline()),
      take(1),
    );
  }

  private async ask(): Promise<AvailableOffers | undefined> {
    const subscriber = this.accounts.getSubscriberId(this.accounts.selectedAccountNumber());
    const offers = await this.loader.initilizeAvailableOffersData(subscriber);
    if (offers) this.answer.set(offers);
    return offers;
  }
}

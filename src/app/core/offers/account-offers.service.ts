import { Injectable, computed, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import { COMPRAS_REFRESH_DELAY } from '../names/limits';
import type { AvailableOffers } from '../records/offers';
import { PurchaseStateService } from '../state/purchase-state.service';
import { SessionState } from '../state/session-state';
import { AvailableOffersService, OffersFailure } from './available-offers.service';

/** The offers of the selected account: loaded when it is opened, after a purchase, and every half hour. */
@Injectable({ providedIn: 'root' })
export class AccountOffersService {
  private readonly accounts = inject(AccountsService);
  private readonly loader = inject(AvailableOffersService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly session = inject(SessionState);
  private timer?: ReturnType<typeof setTimeout>;

  private readonly loading = this.session.value<Promise<void>>();
  private readonly answer = this.session.value<AvailableOffers | { error: string; failure?: unknown }>();
  private readonly notice = this.session.value<string>();
  /** The last answer, or the text of the failure. */
  readonly offers = this.answer.asReadonly();
  /** Somebody waits for them, or has them. */
  readonly areAsked = computed(() => this.loading() !== undefined);

  constructor() {
    this.session.onEnd(() => clearTimeout(this.timer));
  }

  /** Never fails: the catalogue shows the text of a failure. */
  getAvailableOffers(): Promise<void> {
    const loading = this.load();
    this.loading.set(loading);
    return loading;
  }

  /** Resolves when the offers that were asked for last are there, or have failed. */
  whenLoaded(): Promise<void> {
    return this.loading() ?? this.getAvailableOffers();
  }

  /** Another account or line is chosen: the catalogue asks for its offers, and waits. */
  reset(): void {
    clearTimeout(this.timer);
    this.loading.set(undefined);
    this.answer.set(undefined);
  }

  /** What is shown holds no more: the catalogue waits for the new answer. */
  reload(): void {
    this.reset();
    void this.getAvailableOffers();
  }

  /** Another account is open: what is bought is for that one. */
  changeAccount(): void {
    this.purchase.buyFor(undefined);
    this.reset();
  }

  /** From now on purchases are for another line. When its offers can't be loaded they stay with the own one, and it rejects. */
  async buyFor(number: string): Promise<void> {
    this.purchase.buyFor(number);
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

  /** What the back end said when that line was chosen. The catalogue tells it, once. */
  tell(notice: string | undefined): void {
    this.notice.set(notice);
  }

  /** A signal read: whoever shows it follows it. */
  takeNotice(): string | undefined {
    const notice = this.notice();
    if (notice) this.notice.set(undefined);
    return notice;
  }

  /** Buying for another line is over. */
  returnToOwnLine(): void {
    if (!this.purchase.thirdPartyPaymentNumber()) return;
    this.purchase.buyFor(undefined);
    this.notice.set(undefined);
    this.reload();
  }

  /** What is shown may be old: it stays until the new answer is there. */
  refresh(): void {
    clearTimeout(this.timer);
    if (this.accounts.featureAll(['prepaid', 'postpaid', 'hybrid'])) void this.getAvailableOffers();
  }

  private async load(): Promise<void> {
    try {
      if (!(await this.ask())) return;
      clearTimeout(this.timer);
      this.timer = setTimeout(() => this.refresh(), COMPRAS_REFRESH_DELAY);
    } catch (failure) {
      clearTimeout(this.timer);
      const { errorMsg: error, error: reason } =
        failure instanceof OffersFailure ? failure : new OffersFailure(failure, String(failure));
      this.answer.set({ error, failure: reason });
    }
  }

  private async ask(): Promise<AvailableOffers | undefined> {
    const subscriber = this.accounts.getSubscriberId(this.accounts.selectedAccountNumber());
    const offers = await this.loader.initilizeAvailableOffersData(subscriber);
    if (offers) this.answer.set(offers);
    return offers;
  }
}

import { Injectable, computed, inject } from '@angular/core';
import type { PaymentFlowName } from '../names/payments';
import { SessionState } from './session-state';

/** The purchase or payment under way: what its steps share, and what analytics say of it. */
@Injectable({ providedIn: 'root' })
export class PurchaseStateService {
  private readonly session = inject(SessionState);

  /** The back end's key for card data; it belongs to the user. `CardsApiService` gets it. */
  readonly publicKey = this.session.value<string>();

  // Which flow it is
  private readonly flow = this.session.value<PaymentFlowName | ''>('');
  readonly isBillPaymentFlow = computed(() => this.flow() === 'factura');
  readonly isAutoPaymentFlow = computed(() => this.flow() === 'autopayment');
  private readonly componentJourney = this.session.value<string>();
  /** The journey of a package bought from a remote web component. */
  readonly wcPackagePurchaseJourney = this.componentJourney.asReadonly();

  private readonly oneTap = this.session.value<{ offered?: string; isTaken?: boolean }>({});
  /** What the choice of the method offered at one tap. */
  readonly oneTapMethod = computed(() => this.oneTap().offered);
  readonly isPaidAtOneTap = computed(() => this.oneTap().isTaken === true);

  private readonly isPasswordGiven = this.session.value(false);

  private readonly lastPaid = this.session.value<number>();
  /** When money last moved, in milliseconds, or may have: widgets that were loaded before load again. */
  readonly paidAt = this.lastPaid.asReadonly();
  private readonly settled = this.session.value<string>();
  /** The account whose whole bill was paid last: the card of its bill needs less room from now on. */
  readonly settledAccount = this.settled.asReadonly();

  // For another number
  private readonly otherLine = this.session.value<string>();
  /** With the country's prefix. `AccountOffersService` loads its offers as it is chosen. */
  readonly thirdPartyPaymentNumber = this.otherLine.asReadonly();
  /** The journey lasts as long as there is such a line. */
  readonly isJourneyThirdPurchases = computed(() => Boolean(this.otherLine()));
  private readonly topsUpOwnLine = this.session.value(false);

  // The purchases tab
  private readonly section = this.session.value<{ name?: string; productCategory?: string }>({});
  /** The section that is open, and what its products are called, in the words of analytics. */
  readonly comprasTabName = computed(() => this.section().name);
  readonly packageMainCatergoryName = computed(() => this.section().productCategory);

  /** A change of tab calls it with an empty text. */
  setPaymentFlow(flow: PaymentFlowName | ''): void {
    this.flow.set(flow);
  }

  /** Without one, what is bought from now on comes from no component. */
  beginJourney(ofComponent?: string): void {
    this.componentJourney.set(ofComponent);
  }

  /** What isn't given stays as it was. */
  openSection(name: string, productCategory = this.section().productCategory): void {
    this.section.set({ name, productCategory });
  }

  /** Of each choice of a method anew. */
  offerOneTap(method: string | undefined): void {
    this.oneTap.set({ offered: method });
  }

  payAtOneTap(): void {
    this.oneTap.update((offer) => ({ ...offer, isTaken: true }));
  }

  /** The payment is over, or left. */
  endOneTap(): void {
    this.oneTap.set({});
  }

  /** One was given on the way to the payment, so that what pays is kept. */
  notePassword(): void {
    this.isPasswordGiven.set(true);
  }

  /** Told once, at the end of the payment. */
  takePassword(): boolean {
    const isGiven = this.isPasswordGiven();
    this.isPasswordGiven.set(false);
    return isGiven;
  }

  notePaid(): void {
    this.lastPaid.set(Date.now());
  }

  settleBill(account: string): void {
    this.settled.set(account);
  }

  /** Without a number, for the own line again. */
  buyFor(number: string | undefined): void {
    this.otherLine.set(number);
    if (number) this.topsUpOwnLine.set(false);
  }

  /** The top-up that opens next is for the own line, whatever is bought for another one. */
  topUpOwnLine(): void {
    this.topsUpOwnLine.set(true);
  }

  /** Told to one top-up. */
  takeOwnTopUp(): boolean {
    const isOwn = this.topsUpOwnLine();
    this.topsUpOwnLine.set(false);
    return isOwn;
  }
}

import { Injectable, computed, inject } from '@angular/core';
import type { PaymentFlowName } from '../names/payments';
import { SessionState } from './session-state';

/** State of the current purchase or payment that its steps and analytics share. */
@Injectable({ providedIn: 'root' })
export class PurchaseStateService {
  private readonly session = inject(SessionState);

  /** Public key for the encryption of card data, which `CardsApiService` loads for each user. */
  readonly publicKey = this.session.value<string>();

  // Current payment flow
  private readonly flow = this.session.value<PaymentFlowName | ''>('');
  readonly isBillPaymentFlow = computed(() => this.flow() === 'factura');
  readonly isAutoPaymentFlow = computed(() => this.flow() === 'autopayment');
  private readonly componentJourney = this.session.value<string>();
  /** Name of the journey in analytics events, set while a remote web component sells a package. */
  readonly wcPackagePurchaseJourney = this.componentJourney.asReadonly();

  private readonly oneTap = this.session.value<{ offered?: string; isTaken?: boolean }>({});
  /** Payment method that the customer could use with one tap. */
  readonly oneTapMethod = computed(() => this.oneTap().offered);
  readonly isPaidAtOneTap = computed(() => this.oneTap().isTaken === true);

  private readonly isPasswordEntered = this.session.value(false);

  private readonly lastPaid = this.session.value<number>();
  /**
   * Time (in milliseconds) of the last payment that succeeded or may have succeeded. Widgets that were loaded before
   * that time load again.
   */
  readonly paidAt = this.lastPaid.asReadonly();
  private readonly settled = this.session.value<string>();
  /**
   * Account whose bill was last paid in full. The billing widget of this account now shows less, so its loading
   * placeholder is smaller.
   */
  readonly settledAccount = this.settled.asReadonly();

  // Line that gets the purchase, if it isn't the customer's own line
  private readonly otherLine = this.session.value<string>();
  /**
   * Number of the line that receives the purchase, with the country's prefix. `AccountOffersService` sets it and loads
   * that line's offers.
   */
  readonly thirdPartyPaymentNumber = this.otherLine.asReadonly();
  /** Whether the purchase is for another line. */
  readonly isJourneyThirdPurchases = computed(() => Boolean(this.otherLine()));
  private readonly topsUpOwnLine = this.session.value(false);

  // Open section of the catalogue
  private readonly section = this.session.value<{ name?: string; productCategory?: string }>({});
  /** Name of the open section of the catalogue, for analytics. */
  readonly comprasTabName = computed(() => this.section().name);
  readonly packageMainCatergoryName = computed(() => this.section().productCategory);

  /** Sets the current payment flow. A change of tab resets it with an empty text. */
  setPaymentFlow(flow: PaymentFlowName | ''): void {
    this.flow.set(flow);
  }

  /** Sets the property `journey` of analytics events while a remote component sells a package. Undefined resets it. */
  setComponentJourney(ofComponent?: string): void {
    this.componentJourney.set(ofComponent);
  }

  /**
   * Sets the open section of the catalogue. `productCategory` is the section's name in analytics events about orders
   * and single offers. If it is missing, the former one stays.
   */
  setSection(name: string, productCategory = this.section().productCategory): void {
    this.section.set({ name, productCategory });
  }

  /**
   * Sets the payment method that the customer can use with one tap. Called whenever the page for choosing a payment
   * method has loaded its data.
   */
  setOneTapMethod(method: string | undefined): void {
    this.oneTap.set({ offered: method });
  }

  markPaidAtOneTap(): void {
    this.oneTap.update((offer) => ({ ...offer, isTaken: true }));
  }

  /** Resets the one-tap payment after the payment has ended or the customer has left it. */
  resetOneTap(): void {
    this.oneTap.set({});
  }

  /** Records that the user created or entered a password during the payment in order to store the payment method. */
  markPasswordEntered(): void {
    this.isPasswordEntered.set(true);
  }

  /** Returns whether the user created or entered a password during this payment, and resets that. */
  consumePasswordEntered(): boolean {
    const isGiven = this.isPasswordEntered();
    this.isPasswordEntered.set(false);
    return isGiven;
  }

  markPaid(): void {
    this.lastPaid.set(Date.now());
  }

  markBillPaid(account: string): void {
    this.settled.set(account);
  }

  /** Sets the line that receives the purchase. Undefined stands for the customer's own line. */
  setOtherLine(number: string | undefined): void {
    this.otherLine.set(number);
    if (number) this.topsUpOwnLine.set(false);
  }

  /**
   * Makes the next top-up start with the customer's own line, even if the customer has chosen another line for
   * purchases.
   */
  requestOwnLineTopUp(): void {
    this.topsUpOwnLine.set(true);
  }

  /** Returns whether the top-up page has to start with the customer's own line, and resets that. */
  consumeOwnLineTopUp(): boolean {
    const isOwn = this.topsUpOwnLine();
    this.topsUpOwnLine.set(false);
    return isOwn;
  }
}

import { Injectable, computed, inject } from '@angular/core';
import type { PaymentFlowName } from '../names/payments';
import type { AvailableOffers } from '../records/offers';
import { SessionState } from './session-state';

/** The purchase or payment under way: what its steps share, and what analytics say of it. */
@Injectable({ providedIn: 'root' })
export class PurchaseStateService {
  private readonly session = inject(SessionState);

  /** The back end's key for card data; it belongs to the user. */
  readonly publicKey = this.session.value<string>();

  // Which flow it is
  private readonly flow = this.session.value<PaymentFlowName | ''>('');
  readonly isBillPaymentFlow = computed(() => this.flow() === 'factura');
  readonly isAutoPaymentFlow = computed(() => this.flow() === 'autopayment');
  readonly isOneClickPaymentSelected = this.session.value(false);
  readonly isOneClickPaymentMethodName = this.session.value<string>();
  /** A password was given on the way to a payment, so that what pays is kept. */
  readonly isRedirectedAfterOTP = this.session.value(false);
  /** When money last moved, in milliseconds, or may have: widgets that were loaded before load again. */
  readonly paidAt = this.session.value<number>();
  /** The journey of a package bought from a remote web component. */
  readonly wcPackagePurchaseJourney = this.session.value<string>();

  // For another number
  /** With the country's prefix; the offers are asked for this line while it is set. */
  readonly thirdPartyPaymentNumber = this.session.value<string>();
  /** What the back end said when that line was chosen. The catalogue tells it, once. */
  readonly receiverNotice = this.session.value<string>();
  /** The top-up that opens next is for the own line all the same. */
  readonly topsUpOwnLine = this.session.value(false);
  /** The journey lasts as long as there is such a line. */
  readonly isJourneyThirdPurchases = computed(() => Boolean(this.thirdPartyPaymentNumber()));

  // The purchases tab
  readonly comprasTabName = this.session.value<string>();
  /** A "Product List Viewed" event is owed until the offers name their first section. */
  readonly comprasActiveTabFalg = this.session.value(false);
  readonly packageMainCatergoryName = this.session.value<string>();

  // Offers of the selected line
  /** The last answer, or the text of the failure. */
  readonly availableOffersData = this.session.value<AvailableOffers | { error: string; failure?: unknown }>();
  readonly availableOfferCallStatus = this.session.value(false);
  /** The purchases page has not loaded since it was opened. */
  readonly firstTimeFlagForCompras = this.session.value(true);

  /** A change of tab calls it with an empty text. */
  setPaymentFlow(flow: PaymentFlowName | ''): void {
    this.flow.set(flow);
  }
}

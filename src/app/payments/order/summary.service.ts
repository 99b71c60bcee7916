import { ErrorHandler, Injectable, inject } from '@angular/core';
import type { PaymentMethodCode } from '@core/names/payments';
import type { BackendValue } from '@core/records/backend';
import type { OrderResultConfig, OrderStatus } from '@core/records/orders';
import type { ChosenCard, ScratchCardVerification } from '@core/payment-flow/hand-overs';
import type { FollowedPayment, Payment } from '@core/payment/payment';
import type { Outcome } from '@core/payment/payment-facts';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStepsService, type StepParcel } from '@core/payment-flow/payment-steps.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { AppReviewService } from './app-review.service';
import type { ReportedPayment } from './order-reports.service';
import { summaryHandOver } from './summary-hand-over';

/** What the back end said of the payment: fields to list, and texts and buttons in `config`. */
export interface PaymentResult {
  message?: string | null;
  result?: BackendValue | null;
  config?: OrderResultConfig | null;
  transactionDetails?: Record<string, BackendValue | null | undefined> | null;
  transaction?: Partial<Record<'numberReference' | 'numberAccess' | 'transactionId', string | null>>;
  [detail: string]: unknown;
}

/** How a payment ended. */
export interface PaymentEnd {
  orderStatus: Outcome;
  /** Nothing when no answer came. */
  response?: PaymentResult | null;
  /** Of an answer whose `response` has no `config` of its own. */
  responseConfig?: OrderResultConfig | null;
}

/** What was paid, and how. */
export interface PaidOrder extends Omit<ReportedPayment, 'payment'> {
  payment: Payment | FollowedPayment | ScratchCardVerification['payment'];
  method?: PaymentMethodCode;
  card?: ChosenCard;
  /** A top-up with the code of a printed card. */
  isBarCode?: boolean;
  /** Paid in the bank's own app. */
  isAsyncNequiNative?: boolean;
  /** Later bills are paid automatically from now on. */
  facturaEnableEnrollment?: boolean;
}

export interface PaymentSummary extends PaymentEnd, Omit<PaidOrder, 'card'> {
  /** All that leaves the check of a card payment. */
  selectedCard?: { email?: string; createPaymentToken?: boolean; lastDigits?: string };
}

/** The payment goes on outside the app, as in the bank's own: this page follows it. */
export interface FollowingPage {
  parcel: StepParcel;
  /** Nothing is paid yet: a later press does that, or the user elsewhere, who may come back to pay in another way. */
  isUnpaid?: boolean;
}

/** The one way to the summary, where every payment ends. */
@Injectable({ providedIn: 'root' })
export class SummaryService {
  private readonly errors = inject(ErrorHandler);
  private readonly navigator = inject(NavigatorService);
  private readonly outcomes = inject(PaymentOutcomeService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly review = inject(AppReviewService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly steps = inject(PaymentStepsService);

  /** Whether it opened. */
  async show({ card, ...summary }: PaidOrder & PaymentEnd): Promise<boolean> {
    const selectedCard = card && {
      email: 'email' in card ? card.email : undefined,
      createPaymentToken: 'createPaymentToken' in card ? card.createPaymentToken : undefined,
      lastDigits: card.numberCard.slice(-4),
    };
    const { payment, orderStatus } = summary;
    if (orderStatus === 'success') {
      void this.review.reviewApp();
      if (payment.paymentFlowName === 'factura' && !payment.isPartialPayment)
        this.purchase.settleBill(payment.selectedAccountNumber);
    }
    return this.open(summaryHandOver.of({ ...summary, selectedCard }), payment, orderStatus);
  }

  /**
   * Opens the page that a payment leads to, and says whether it did. That it can't be opened is no failure of the
   * payment: a few words tell how that stands.
   */
  async open(parcel: StepParcel, payment: PaidOrder['payment'], outcome: Outcome): Promise<boolean> {
    let isOpen = false;
    try {
      isOpen = await this.steps.open(payment.paymentFlowName, parcel);
    } catch (failure) {
      this.errors.handleError(failure);
      void this.navigator.backTo(this.routes.getStartRoute(), undefined, { replaceUrl: true });
    }
    if (!isOpen) this.outcomes.tell(payment, outcome);
    return isOpen;
  }
}

/** The end of an order, as the summary reads it: a success is its data, anything else what came. */
export function returnTransactionData(orderStatus: Outcome, answer: OrderStatus | undefined): PaymentEnd {
  if (orderStatus !== 'success' || !answer?.data) return { orderStatus, response: answer as PaymentResult | undefined };
  const { data, config } = answer;
  const transaction = {
    numberReference: data.numberReference?.value,
    numberAccess: data.numberAccess?.value,
    transactionId: data.transactionId?.value,
  };
  return { orderStatus, response: { ...data, transaction, config }, responseConfig: config };
}

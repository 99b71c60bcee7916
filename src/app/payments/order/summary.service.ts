import { ErrorHandler, Injectable, inject } from '@angular/core';
import type { PaymentMethodCode } from '@core/names/payments';
import type { BackendValue } from '@core/records/backend';
import type { OrderResultConfig, OrderStatus } from '@core/records/orders';
import type { ChosenCard, ScratchCardVerification } from '@core/payment-flow/hand-overs';
import type { FollowedPayment, Payment } from '@core/payment/payment';
import type { Outcome } from '@core/payment/payment-facts';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStepsService, type StepHandOverData } from '@core/payment-flow/payment-steps.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { AppReviewService } from './app-review.service';
import type { ReportedPayment } from './order-reports.service';
import { summaryHandOver } from './summary-hand-over';

/** The back end's answer about a payment: fields to list, and texts and buttons in `config`. */
export interface PaymentResult {
  message?: string | null;
  result?: BackendValue | null;
  config?: OrderResultConfig | null;
  transactionDetails?: Record<string, BackendValue | null | undefined> | null;
  transaction?: Partial<Record<'numberReference' | 'numberAccess' | 'transactionId', string | null>>;
  [detail: string]: unknown;
}

/** Outcome of a payment, with the back end's answer that contained it. */
export interface PaymentEnd {
  orderStatus: Outcome;
  /** Answer about the payment. Undefined if the back end didn't answer. */
  response?: PaymentResult | null;
  /**
   * Texts and buttons of the summary, from a separate field of the back end's answer. Those in `response` take
   * precedence.
   */
  responseConfig?: OrderResultConfig | null;
}

/** Payment, with the method and card that pay it. */
export interface PaidOrder extends Omit<ReportedPayment, 'payment'> {
  payment: Payment | FollowedPayment | ScratchCardVerification['payment'];
  method?: PaymentMethodCode;
  card?: ChosenCard;
  /** True for a top-up with the code of a printed top-up card. */
  isBarCode?: boolean;
  /** True if the customer pays in the bank's own app. */
  isAsyncNequiNative?: boolean;
  /** True if later bills are paid automatically from now on. */
  facturaEnableEnrollment?: boolean;
}

export interface PaymentSummary extends PaymentEnd, Omit<PaidOrder, 'card'> {
  /** Data of the paying card, reduced to what the summary needs, so that the full card number isn't passed on. */
  selectedCard?: { email?: string; createPaymentToken?: boolean; lastDigits?: string };
}

/** Page that opens instead of the summary if the payment goes on outside the app, for example in a bank's app. */
export interface FollowingPage {
  handOver: StepHandOverData;
  /** True if the customer has paid nothing yet, and may come back to choose another payment method. */
  isUnpaid?: boolean;
}

/** Opens the summary, the last page of every payment. */
@Injectable({ providedIn: 'root' })
export class SummaryService {
  private readonly errors = inject(ErrorHandler);
  private readonly navigator = inject(NavigatorService);
  private readonly outcomes = inject(PaymentOutcomeService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly review = inject(AppReviewService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly steps = inject(PaymentStepsService);

  /** Opens the summary of a payment. Returns whether it has opened. */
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
        this.purchase.markBillPaid(payment.selectedAccountNumber);
    }
    return this.open(summaryHandOver.of({ ...summary, selectedCard }), payment, orderStatus);
  }

  /**
   * Opens the page that follows a payment, and returns whether it has opened. If it can't open, a toast shows the
   * outcome, because the customer may have been charged.
   */
  async open(handOver: StepHandOverData, payment: PaidOrder['payment'], outcome: Outcome): Promise<boolean> {
    let isOpen = false;
    try {
      isOpen = await this.steps.open(payment.paymentFlowName, handOver);
    } catch (failure) {
      this.errors.handleError(failure);
      void this.navigator.backTo(this.routes.getStartRoute(), undefined, { replaceUrl: true });
    }
    if (!isOpen) this.outcomes.showOutcome(payment, outcome);
    return isOpen;
  }
}

/** Converts the back end's answer about an order to the form that the summary reads. */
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

import { Injectable, inject } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { EngagementService } from '@core/analytics/engagement.service';
import { SurveyService } from '@core/analytics/survey.service';
import { ownJourney } from '@core/analytics/journeys';
import { NeverFails } from '@core/analytics/never-fails';
import type { Properties } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import { getAmountFromCurrency, getAmountNumber } from '@core/format/amounts';
import { moneyOf, sumIn } from '@core/format/money';
import { getCurrentData } from '@core/format/values';
import type { PaymentMethodCode } from '@core/names/payments';
import type { BackendValue } from '@core/records/backend';
import {
  type FollowedPayment,
  type OfferedMethod,
  type Payment,
  isPurchase,
  renewsItself,
} from '@core/payment/payment';
import { type Outcome, paymentFlows } from '@core/payment/payment-facts';
import { PurchaseStateService } from '@core/state/purchase-state.service';

/** Payment with the details that its analytics events contain. */
export interface ReportedPayment {
  payment: Payment | FollowedPayment;
  method?: PaymentMethodCode;
  /** Field `data` of the back end's answer that describes the order. */
  data?: object | null;
  /** Payment method, with the details that the back end sent when it offered the method. */
  option?: OfferedMethod;
  /** Whether the customer pays with a stored card. Undefined for methods other than cards. */
  isCreditCardSelected?: boolean;
}

type Reported<Flow> = Extract<ReportedPayment['payment'], { paymentFlowName: Flow }>;

export type SurveyMethod = 'CREDIT_CARD' | 'CORE_BALANCE' | 'LOAN' | 'scratchCard' | PaymentMethodCode;

const results = { warning: 'IN_PROGRESS', success: 'SUCCESS', failed: 'ERROR' } as const satisfies Record<
  Outcome,
  string
>;

/** Names of the analytics events that report the outcome of a bill's payment. */
export const billEnds = {
  success: 'Invoice Payment Succeeded',
  failed: 'Invoice Payment Failed',
  warning: 'Payment in Progress Loaded',
} as const satisfies Record<Outcome, string>;

/** Reports payments to analytics, surveys and the engagement service. */
@Injectable({ providedIn: 'root' })
@NeverFails
export class OrderReportsService {
  private readonly accounts = inject(AccountsService);
  private readonly country = inject(CountryService);
  private readonly engagement = inject(EngagementService);
  private readonly money = moneyOf[this.country.countryCode];
  private readonly purchase = inject(PurchaseStateService);
  private readonly survey = inject(SurveyService);
  private readonly tracking = inject(TrackingService);

  /**
   * Returns the analytics properties of the package or top-up that the customer buys. A bill has none. Callers pass
   * them as the second argument of `callSegmentWithCommonProp`.
   */
  getSegmentInfoObject({ payment, data, option }: ReportedPayment): Properties {
    const core_balance = getAmountNumber(option?.description?.formattedValue);
    switch (payment.paymentFlowName) {
      case 'compras':
        return {
          product_id: option?.offerId ?? getCurrentData(payment.packageInfo, 'offerId', 'packageId'),
          product_name: getCurrentData(payment.packageInfo, 'offerName', 'name'),
          product_price: this.amountIn(payment.packageInfo?.price),
          core_balance,
          product_label: payment.productLabel ?? null,
        };
      case 'recargas':
        return {
          product_id: option?.offerId ?? '',
          product_name: '',
          product_price: payment.enteredAmount,
          core_balance,
        };
      case 'autoPacks':
        return {
          product_id: getCurrentData(data, 'offerId'),
          product_name: getCurrentData(data, 'offerName'),
          product_price: getCurrentData(data, 'amount'),
        };
      default:
        return {};
    }
  }

  /**
   * Returns the analytics properties of the order. Callers pass them as the third argument of
   * `callSegmentWithCommonProp`.
   */
  getAddOnPropOrderDetails({ payment, method, data, isCreditCardSelected }: ReportedPayment): Properties {
    const isBill = payment.paymentFlowName === 'factura';
    const amount = (data as { amount?: BackendValue } | undefined)?.amount;
    const existing = method === 'creditCard' && isCreditCardSelected !== undefined;
    return {
      currency: isBill
        ? this.country.getCurrencyCode()
        : this.country.getCurrencyForAmount(amount?.value, amount?.formattedValue),
      payment_method: method,
      ...(isBill && {
        amount: payment.segmentInvoiceAmount,
        amount_selection: payment.isPartialPayment ? 'partial amount' : 'total',
        ...ownJourney(payment),
      }),
      ...(!isBill && amount && { amount: this.amountIn(amount) }),
      ...this.destinationOf(payment),
      ...(payment.paymentFlowName === 'compras' && { product_label: payment.productLabel ?? null }),
      ...(existing && { existing_card: isCreditCardSelected ? 'yes' : 'no' }),
    };
  }

  /**
   * Returns the analytics properties of a package while the customer still chooses how to pay for it. The amount comes
   * from the offer, because no order exists yet.
   */
  getAddOnPropWithPackage(payment: Reported<'compras'>, method: PaymentMethodCode): Properties {
    const { price } = payment.packageInfo ?? {};
    return {
      amount: this.amountIn(price),
      currency: this.country.getCurrencyForAmount(price?.value, price?.formattedValue),
      payment_method: method,
      ...this.destinationOf(payment, 'self'),
      product_label: payment.productLabel ?? null,
    };
  }

  /**
   * Returns the amount of a price or bill as a number, whichever form the back end sends. Null if it is missing or 0.
   */
  amountIn(field: unknown): number | null {
    return sumIn(field, this.money)?.value || null;
  }

  /**
   * Returns the two analytics properties that name the line that gets the purchase. They are null for bills and home
   * accounts. `own` is the value for the user's own line, which some events spell differently.
   */
  destinationOf(payment: ReportedPayment['payment'], own: 'Self' | 'self' = 'Self'): Properties {
    const other = isPurchase(payment) && payment.thirdPartyNumber;
    const isForLine = isPurchase(payment) && this.accounts.selectedAccountType() === 'mobile';
    return {
      destination_msisdn: isForLine ? this.country.getDestinationAccountNumber(other || undefined) : null,
      destination_options: other ? 'Other' : isForLine ? own : null,
    };
  }

  /**
   * Reports to analytics that the customer has pressed the button that pays, or that leads to the bank's page. `form`
   * contains further properties if the button belongs to a bank's form.
   */
  checkoutStarted(reported: ReportedPayment, form?: Properties): void {
    const product = this.getSegmentInfoObject(reported);
    const order = {
      ...this.getAddOnPropOrderDetails(reported),
      checkout_method: 'payment',
      payment_method_suggested: this.suggestedMethod(),
    };
    this.tracking.callSegmentWithCommonProp('Checkout Started', product, order);
    this.tracking.callSegmentWithCommonProp('Checkout Attempted', product, order);
    if (form) this.tracking.callSegmentWithCommonProp('Payment Form Loaded', product, { ...order, ...form });
  }

  /** Returns the payment method that was offered for paying with one tap. */
  suggestedMethod(): string {
    return this.purchase.oneTapMethod() ?? 'not_available';
  }

  /** Sends an analytics event about the payment of a bill. Does nothing for other payments. */
  reportBill(event: string, reported: ReportedPayment, more: Properties = {}): void {
    const { payment } = reported;
    if (payment.paymentFlowName !== 'factura') return;
    const { enteredAmount = '', segmentInvoiceAmount = '' } = payment;
    const invoiceAmount = this.country.countryCode === 'CO' ? enteredAmount : segmentInvoiceAmount;
    const product = {
      invoice_amount: String(getAmountFromCurrency(invoiceAmount)),
      payment_amount: String(getAmountFromCurrency(enteredAmount)),
      core_balance: 0,
    };
    this.tracking.callSegmentWithCommonProp(event, product, { ...this.getAddOnPropOrderDetails(reported), ...more });
  }

  /**
   * Stores the payment's data for the next customer survey. If the outcome of a bill's payment is known, also reports
   * it to the engagement service.
   */
  updateMedalliaValues(
    { payment, isCreditCardSelected }: Omit<ReportedPayment, 'payment'> & { payment: Pick<Payment, 'paymentFlowName'> },
    method: SurveyMethod,
    outcome?: Outcome,
    transactionId?: string | null,
  ): void {
    const type = paymentFlows[payment.paymentFlowName].transactionType;
    this.survey.set('transaction_type', renewsItself(payment) ? 'AUTOPACKS' : type);
    this.survey.set('payment_method', method);
    this.survey.set('transaction_id', transactionId ?? '');
    if (method === 'CREDIT_CARD') this.survey.set('existing_card', isCreditCardSelected ? 'yes' : 'no');
    if (!outcome) return;
    this.survey.set('transaction_result', results[outcome]);
    if (payment.paymentFlowName !== 'factura' || outcome === 'warning') return;
    this.engagement.callAppboyEvent(`Braze Invoice Payment ${outcome === 'success' ? 'Succeeded' : 'Failed'}`);
  }
}

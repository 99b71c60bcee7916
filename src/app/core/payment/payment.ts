import type { Sum } from '../format/money';
import type { PaymentFlowName, PaymentMethodCode } from '../names/payments';
import type { BackendResponse, BackendValue } from '../records/backend';
import type { PaidTogether } from '../records/billing';
import type { OfferProduct } from '../records/offers';
import type { InvoiceOrderDetails, OrderDetailsConfig, PaymentMethodOption } from '../records/orders';

/*
 * What is being paid. Whoever starts a payment makes this record; every later step shows it, and sends it, as it is.
 * A change (another line, another offer) is a new record. What the back end tells later is taken up by `newestPayment`.
 */

interface Payer {
  /** The line or billing account that pays. */
  readonly selectedAccountNumber: string;
  /** How much that is, as the back end told it last. None as long as it is what was offered, or typed: see `costOf`. */
  readonly cost?: Sum;
  /** Another amount, which was shown before. */
  readonly formerCost?: Sum;
  /** The record that this one was made from: still the same payment, which is sent but once. */
  readonly madeFrom?: object;
}

interface ForAnyLine {
  /** Another line that gets it, with its dialling prefix. None when it is for the paying line. */
  readonly thirdPartyNumber?: string;
}

export interface BillPayment extends Payer {
  readonly paymentFlowName: 'factura';
  /** What is paid now, as it was shown: the whole bill or a part of it. */
  readonly enteredAmount: number | string;
  readonly isPartialPayment: boolean;
  /** The whole bill. */
  readonly segmentInvoiceAmount: number | string;
  /** Bills of several accounts are paid at once, and the amounts are their sum. Every order must name them. */
  readonly invoices?: PaidTogether;
  readonly purchaseOrderDetail: InvoiceOrderDetails['data'];
  readonly config: InvoiceOrderDetails['config'];
}

export interface TopUp extends Payer, ForAnyLine {
  readonly paymentFlowName: 'recargas';
  readonly enteredAmount: number | string;
}

export interface PackagePurchase extends Payer, ForAnyLine {
  readonly paymentFlowName: 'compras';
  /** The offer as the catalogue showed it. */
  readonly packageInfo: OfferProduct;
  /** It is bought again whenever it ends. */
  readonly renews?: boolean;
  /** The label of its category, for analytics. */
  readonly productLabel?: string;
  readonly isBestOffer?: boolean;
  /** A link from outside asked for it: going back leads to the first tab. */
  readonly isRequestFromDeeplink?: boolean;
  /** Bought from a remote web component, with the journey that it names. */
  readonly isFromWcComp?: boolean;
  readonly journey?: string;
}

/** What an enrolment in automatic payment answers before a card is chosen. */
export type EnrollmentDetail = BackendResponse<
  Partial<Record<'transactionType' | 'accountNumber' | 'accountToEnroll' | 'invoiceAmount', BackendValue | null>>,
  {
    title?: BackendValue<string> | null;
    note?: string | null;
    actions?: Pick<NonNullable<OrderDetailsConfig['actions']>, 'paymentMethods'> | null;
  }
> & { error?: unknown; message?: string | null };

export interface Enrollment extends Payer {
  readonly paymentFlowName: 'autopayment';
  readonly enteredAmount: number | string;
  readonly enrollmentDetail: EnrollmentDetail;
}

/** The renewal of a package that renews itself. */
export interface PackageRenewal extends Payer {
  readonly paymentFlowName: 'autoPacks';
  readonly offerId: string | number;
  /** As the list of these packages showed it. */
  readonly packageInfo?: Pick<OfferProduct, 'offerName' | 'price'>;
}

/** Balance of the paying line that goes to another one, as the back end has checked it. */
export interface BalanceTransfer extends Payer {
  readonly paymentFlowName: 'saldoTransfer';
  readonly enteredAmount: number | string;
  readonly targetMsisdn: string;
}

export type Payment = BillPayment | TopUp | PackagePurchase | Enrollment | PackageRenewal | BalanceTransfer;
/** Those that go through a purchase order. */
export type OrderedPayment = Exclude<Payment, Enrollment | BalanceTransfer>;
export type PaymentOf<Flow extends PaymentFlowName> = Extract<Payment, { paymentFlowName: Flow }>;

/** What is paid, for whom, by whom and how much, in words for customers. What isn't known is left out. */
export interface PaidSubject {
  readonly product?: string;
  /** The line or account that gets it; of bills that are paid together, what these are called. */
  readonly receiver?: string;
  /** The line that buys it, where that is another one. */
  readonly buyer?: string;
  readonly cost?: Sum;
  /** What was shown before, and has changed. */
  readonly formerCost?: Sum;
}

type Known<P extends Payment> = Partial<P> &
  Pick<P, 'paymentFlowName' | 'selectedAccountNumber'> & {
    /** As its pages said it before the outside one. */
    readonly subject?: PaidSubject;
  };
/** After a page outside the app, which on the web takes its place, no more may be known of a payment than this. */
export type FollowedPayment = Known<BillPayment> | Known<TopUp> | Known<PackagePurchase> | Known<PackageRenewal>;

/** What is bought for a line: the own one, or another. */
export function isPurchase<P extends Pick<Payment, 'paymentFlowName'>>(
  payment: P,
): payment is Extract<P, { paymentFlowName: 'compras' | 'recargas' }> {
  return payment.paymentFlowName === 'compras' || payment.paymentFlowName === 'recargas';
}

/** A package that renews itself, from now on or already. */
export function renewsItself(payment: Pick<Payment, 'paymentFlowName'> & Pick<PackagePurchase, 'renews'>): boolean {
  return payment.paymentFlowName === 'autoPacks' || payment.renews === true;
}

/** The line or account that gets what is paid, as requests name it. */
export function receiverOf(payment: Pick<TopUp, 'selectedAccountNumber' | 'thirdPartyNumber'>): string {
  return payment.thirdPartyNumber || payment.selectedAccountNumber;
}

/** A method that the back end offers for a payment. */
export interface OfferedMethod extends PaymentMethodOption {
  readonly paymentMethodName: PaymentMethodCode;
}

export interface PaymentStart<Flow extends PaymentFlowName = PaymentFlowName> {
  readonly payment: PaymentOf<Flow>;
  /** A link from outside named the method: it is chosen at once. */
  readonly selectedPaymentMethodName?: PaymentMethodCode;
}

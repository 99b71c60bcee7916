import type { Sum } from '../format/money';
import type { PaymentFlowName, PaymentMethodCode } from '../names/payments';
import type { BackendResponse, BackendValue } from '../records/backend';
import type { PaidTogether } from '../records/billing';
import type { InternetPackage, OfferProduct } from '../records/offers';
import type { InvoiceOrderDetails, OrderDetailsConfig, PaymentMethodOption } from '../records/orders';

/*
 * Record of a payment, which is created by the page that starts the payment. All later steps show it and send it
 * unchanged. If the user changes something, such as the line or the offer, a new record is created. `newestPayment`
 * adds amounts that the back end names later.
 */

interface Payer {
  /** Number of the account that was selected when the payment began. */
  readonly selectedAccountNumber: string;
  /** Latest price from the back end. Undefined while the offered or typed price still applies: see `costOf`. */
  readonly cost?: Sum;
  /** Price that was shown before, if it has changed. */
  readonly formerCost?: Sum;
  /**
   * First record of this payment, if this record is a copy with a new price. Both stand for the same payment, which is
   * sent only once.
   */
  readonly madeFrom?: object;
}

interface ForAnyLine {
  /** Line that gets the purchase, with its dialling prefix. Undefined if it is the line in `selectedAccountNumber`. */
  readonly thirdPartyNumber?: string;
}

export interface BillPayment extends Payer {
  readonly paymentFlowName: 'factura';
  /** Amount to pay now, as it was shown: the whole bill or a part of it. */
  readonly enteredAmount: number | string;
  readonly isPartialPayment: boolean;
  /** Amount of the whole bill. */
  readonly segmentInvoiceAmount: number | string;
  /**
   * Bills of several accounts that are paid together. The amounts of this record are then the sum of all bills, and
   * every order must name the bills.
   */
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
  /** Offer, as the catalogue showed it. */
  readonly packageInfo: OfferProduct;
  /** Whether the package is bought again each time it ends. */
  readonly renews?: boolean;
  /** Heading under which the catalogue lists the offer: the name of its category or subcategory. */
  readonly productLabel?: string;
  readonly isBestOffer?: boolean;
  /** Whether a deep link opened the purchase. Going back then leads to the first tab. */
  readonly isRequestFromDeeplink?: boolean;
  /** Whether a remote component started the purchase. `journey` is the name that it gives for analytics. */
  readonly isFromWcComp?: boolean;
  readonly journey?: string;
}

/**
 * Back end's answer with the data for an enrolment: the account whose bills will be paid automatically, the amount of
 * its bill, and the payment methods to choose from.
 */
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

/** Payment that buys an automatically renewed package again with another card, which also pays the later renewals. */
export interface PackageRenewal extends Payer {
  readonly paymentFlowName: 'autoPacks';
  readonly offerId: string | number;
  /** Name and price of the package, as they were shown when the customer chose to renew it. */
  readonly packageInfo?: Pick<OfferProduct, 'offerName' | 'price'>;
}

/** Transfer of balance from the paying line to another one. The back end has already checked it. */
export interface BalanceTransfer extends Payer {
  readonly paymentFlowName: 'saldoTransfer';
  readonly enteredAmount: number | string;
  readonly targetMsisdn: string;
}

export type Payment = BillPayment | TopUp | PackagePurchase | Enrollment | PackageRenewal | BalanceTransfer;
/** Payments for which the back end can create an order. Enrolments and balance transfers have none. */
export type OrderedPayment = Exclude<Payment, Enrollment | BalanceTransfer>;
export type PaymentOf<Flow extends PaymentFlowName> = Extract<Payment, { paymentFlowName: Flow }>;

/**
 * Description of a payment in words for the customer: what is paid, for whom, by whom and how much. Unknown parts are
 * left out.
 */
export interface PaidSubject {
  readonly product?: string;
  /** Line or account that gets the purchase. If several bills are paid together, the ids of these bills. */
  readonly receiver?: string;
  /** Line that pays, if another line gets the purchase. */
  readonly buyer?: string;
  readonly cost?: Sum;
  /** Price that was shown before, if it has changed. */
  readonly formerCost?: Sum;
}

type Known<P extends Payment> = Partial<P> &
  Pick<P, 'paymentFlowName' | 'selectedAccountNumber'> & {
    /** Description of the payment, as it was shown before an outside page opened. */
    readonly subject?: PaidSubject;
  };
/**
 * Payment that an outside page may have interrupted. On the web, that page replaces the app, so only these fields may
 * still be known when the customer returns.
 */
export type FollowedPayment = Known<BillPayment> | Known<TopUp> | Known<PackagePurchase> | Known<PackageRenewal>;

/** Returns the payment for an additional package, which is bought for the line that pays. */
export function additionalPurchaseOf(
  { packageId }: InternetPackage,
  selectedAccountNumber: string,
): Pick<PackagePurchase, 'paymentFlowName' | 'selectedAccountNumber' | 'packageInfo'> {
  return { paymentFlowName: 'compras', selectedAccountNumber, packageInfo: { offerId: { value: packageId } } };
}

/** True for purchases of packages and for top-ups. False for other payments, such as bills and renewals of packages. */
export function isPurchase<P extends Pick<Payment, 'paymentFlowName'>>(
  payment: P,
): payment is Extract<P, { paymentFlowName: 'compras' | 'recargas' }> {
  return payment.paymentFlowName === 'compras' || payment.paymentFlowName === 'recargas';
}

/** Whether the payment is for a package that is renewed automatically. */
export function renewsItself(payment: Pick<Payment, 'paymentFlowName'> & Pick<PackagePurchase, 'renews'>): boolean {
  return payment.paymentFlowName === 'autoPacks' || payment.renews === true;
}

/** Returns the number of the line or account that gets the purchase. */
export function receiverOf(payment: Pick<TopUp, 'selectedAccountNumber' | 'thirdPartyNumber'>): string {
  return payment.thirdPartyNumber || payment.selectedAccountNumber;
}

/** Payment method that the back end offers for a payment. */
export interface OfferedMethod extends PaymentMethodOption {
  readonly paymentMethodName: PaymentMethodCode;
}

export interface PaymentStart<Flow extends PaymentFlowName = PaymentFlowName> {
  readonly payment: PaymentOf<Flow>;
  /** Payment method that a deep link names. The step for choosing a method selects it at once. */
  readonly selectedPaymentMethodName?: PaymentMethodCode;
}

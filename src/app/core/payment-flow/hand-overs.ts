import type { PaymentMethodCode } from '../names/payments';
import type { BackendValue } from '../records/backend';
import type { CheckedTransfer } from '../records/balance-transfers';
import type { OpenBills } from '../records/billing';
import type { AvailableLoans, LoanOffer } from '../records/loans';
import type { AsyncOrderAnswer, LoanConfirmation, OrderDetails, PendingActions } from '../records/orders';
import { HandOver } from '../ui/navigator.service';
import type { PaymentWithOrder } from './newest-payment';
import type { OpenOrder } from './open-order';
import type {
  BalanceTransfer,
  Enrollment,
  FollowedPayment,
  OfferedMethod,
  OrderedPayment,
  PackagePurchase,
  PaymentStart,
  TopUp,
} from '../payment/payment';
import { StepHandOver } from './payment-steps.service';

/*
 * Data that the steps of a payment hand to each other. It stays in memory only, because it includes cards and codes. A
 * page receives its data once, when it is created. The page is kept while later steps are open, so the data is still
 * there when the user goes back. A reload loses the data, and the payment returns to the page where it began.
 */

/**
 * Data for the step on which the customer chooses a payment method. The step shows the payment that
 * `PaymentStartService` started last in its flow.
 */
export const choiceHandOver = new StepHandOver<'choice', Pick<PaymentStart, 'payment'>>('choice');

/** Data for the page on which the customer chooses bills of several accounts. */
export const openBillsHandOver = new HandOver<OpenBills>();

interface Step {
  readonly payment: OrderedPayment | Enrollment;
  readonly method: PaymentMethodCode;
}

/**
 * Order that is paid by card. For an enrolment in automatic payments, it has no id and only provides the stored cards
 * and the forms.
 */
export type CardOrder = PaymentWithOrder<OrderedPayment | Enrollment, OpenOrder>;
export interface CardStep extends CardOrder {
  readonly method: PaymentMethodCode;
  readonly methodLabel: string;
  /** Details of the package or top-up, which the step for choosing a payment method has loaded. */
  readonly details?: OrderDetails;
}
/** Data for the step on which the customer chooses a card. */
export const cardStepHandOver = new StepHandOver<'cardStep', CardStep>('cardStep');

/** Data of a card that the check shows and the payment request contains. */
interface AnyCard {
  readonly numberCard: string;
  readonly expirationMonth: string;
  readonly expirationYear: string;
  readonly cvv?: string;
  /** Name of the card's brand, such as "visa". */
  readonly cardType?: string;
}
export interface ChosenStoredCard extends AnyCard {
  readonly idcard: string;
}
export interface ChosenNewCard extends AnyCard {
  readonly idcard?: undefined;
  readonly name?: string;
  readonly address?: string;
  readonly documentId?: string;
  readonly documentType?: string;
  readonly email?: string;
  readonly phone?: string;
  readonly quotasNumber?: string;
  /** Whether to store the card for later payments. */
  readonly createPaymentToken: boolean;
}
export type ChosenCard = ChosenStoredCard | ChosenNewCard;

export interface CardVerification extends Step {
  readonly by: 'card';
  readonly order: OpenOrder;
  readonly card: ChosenCard;
  /** Whether the card will pay later bills automatically. */
  readonly enrollMe?: boolean;
}
/** Purchase that is paid from the balance or charged to the bill. It is made at once, without an order. */
export interface DirectVerification extends Step {
  readonly by: 'line';
  readonly payment: PackagePurchase | TopUp;
  readonly details: OrderDetails;
  /** Chosen payment method, as the back end describes it in its list of payment methods. */
  readonly option: OfferedMethod;
}
/** Purchase with a loan from the operator. The customer borrows either balance or the package itself. */
export interface LoanVerification extends Step {
  readonly by: 'loan';
  readonly payment: PackagePurchase | TopUp;
  /** Loan that the customer takes, with its own id and price. */
  readonly loan: LoanOffer;
  readonly confirmation: LoanConfirmation;
  /**
   * True if the back end offered the loan among the payment methods, for exactly the chosen package. Otherwise the loan
   * comes from a list of loans, which may contain other packages.
   */
  readonly isListed?: boolean;
  /**
   * Text that tells the customer that a loan is offered because the balance is too small. Undefined if an earlier page
   * has already said so.
   */
  readonly warning?: string;
}
/** Top-up with the code of a printed top-up card. The customer chooses neither an amount nor a payment method. */
export interface ScratchCardVerification {
  readonly by: 'scratchCard';
  readonly payment: Omit<TopUp, 'enteredAmount'>;
  readonly barCodeInput: string;
}
/** Transfer of balance to another line, which the customer confirms with a one-time code. */
export interface TransferVerification extends Omit<Step, 'payment'> {
  readonly by: 'transfer';
  readonly payment: BalanceTransfer;
  readonly order: CheckedTransfer;
}
/** Payment on PayPal's page, which opens after the check. */
export interface PaypalVerification extends Step {
  readonly by: 'paypal';
  readonly payment: OrderedPayment;
  readonly order: OpenOrder;
}
/**
 * Payment with the operator's wallet or by QR code. The order determines which rows and input fields the check shows.
 */
export interface OrderVerification extends Omit<Step, 'payment'> {
  readonly by: 'wallet' | 'qr';
  /**
   * Payment for which the order was created. Only some of its fields are known after the customer has returned from the
   * wallet's page.
   */
  readonly payment: FollowedPayment;
  readonly order: OpenOrder;
  /** Wallet account that pays a bill. Confirmation codes are sent to this account. */
  readonly payerAccount?: string;
  /** Proof that the customer has allowed the payment on the wallet's page. */
  readonly norvoMoneyCode?: string;
}
export type Verification =
  | CardVerification
  | DirectVerification
  | LoanVerification
  | OrderVerification
  | PaypalVerification
  | ScratchCardVerification
  | TransferVerification;

/** Data for the check, the last step before paying. */
export const verificationHandOver = new StepHandOver<'verification', Verification>('verification');

interface AccountMethod {
  readonly method: PaymentMethodCode;
  readonly methodLabel: string;
  /**
   * Back end's answer to the creation of the order, or to the request to store an account at a bank or wallet. It
   * contains the accounts that the customer has stored there, and the form for a new one.
   */
  readonly nequiForm: AsyncOrderAnswer;
}
export interface PayingAccountStep extends AccountMethod {
  readonly payment: OrderedPayment;
  /**
   * Payment as it was before the order changed its amount. If another order is needed, it is created from this record.
   */
  readonly originalPayment: OrderedPayment;
  readonly option: OfferedMethod;
}
/** Data for storing an account at a bank or wallet, which will pay later bills. */
export interface AddingAccountStep extends AccountMethod {
  readonly payment?: undefined;
  /** Number of bank accounts that the payment processor Wompi had stored for the customer before they add this one. */
  readonly wompiSubscriptionCount?: number;
}
export type AccountStep = PayingAccountStep | AddingAccountStep;
/** Data for the step on which the customer chooses or enters an account at a bank or wallet. */
export const accountStepHandOver = new StepHandOver<'accountStep', AccountStep>('accountStep');

export interface BankStep extends PaymentWithOrder<OrderedPayment, AsyncOrderAnswer> {
  readonly option: OfferedMethod;
  /** Details of the package or top-up, which the step for choosing a payment method has loaded. */
  readonly details?: OrderDetails;
}
/**
 * Data for the step with the form that a bank or wallet requires before the payment. The step also asks for the
 * one-time code if the payment needs one.
 */
export const bankFormHandOver = new StepHandOver<'bankForm', BankStep>('bankForm');

export interface TransactionProgress {
  readonly payment: FollowedPayment;
  /** Payment method. Undefined if the customer has returned from an outside page by a link that doesn't name it. */
  readonly method?: PaymentMethodCode;
  readonly purchaseOrderId: string;
  readonly redirectUrl?: BackendValue<string> | null;
  /** True if the order is still pending after as many status requests as the back end asked for. */
  readonly isTokenBoxBanColumbiaTokenisedCardPay?: boolean;
  /**
   * Error of the request that confirms the payment. The order may be paid all the same, unless the back end refused the
   * request.
   */
  readonly asyncDaviplataTransactionStatusFailed?: unknown;
  /** True if the customer has come back from an outside page, such as a bank's. */
  readonly isRequestFromDeeplink?: boolean;
  /** Wallet account that pays a bill. */
  readonly payerAccount?: string;
  /** Proof that the customer has agreed to the payment. The wallet's page adds it to the return link. */
  readonly norvoMoneyCode?: string;
}

interface Accepted {
  readonly method: PaymentMethodCode;
  /** Texts and buttons of the page that waits until the customer has accepted the request of the bank or wallet. */
  readonly actions: PendingActions;
}
/**
 * Order that the user first accepts in the bank's app and then confirms in Kelda. Only the confirmation pays the order.
 */
export interface PaymentConfirmation extends Accepted {
  readonly payment: FollowedPayment;
  readonly purchaseOrderId: string;
}
/** Account at a bank or wallet that will pay later bills, once the user has accepted this outside the app. */
export interface SubscriptionConfirmation extends Accepted {
  readonly payment?: undefined;
  /** Phone number of a Nequi account, and its token. */
  readonly numberSubscription?: string;
  readonly tokenId?: string;
  /**
   * Address of the payment processor's page, on which the user allows payments from their bank account. Undefined for
   * Nequi, because users allow them in Nequi's app.
   */
  readonly redirectUrl?: string;
  /**
   * Number of bank accounts that the payment processor had stored before the user opened its page. Set only when the
   * user returns from that page.
   */
  readonly accountsBefore?: string;
}
/** Data for the progress page, which is open while the customer pays outside the app, for example on a bank's page. */
export const progressHandOver = new StepHandOver<
  'progress',
  TransactionProgress | PaymentConfirmation | SubscriptionConfirmation
>('progress');

export const loansHandOver = new StepHandOver<
  'loans',
  Pick<LoanVerification, 'payment' | 'method'> & {
    readonly loans: AvailableLoans;
    /** Text that tells the customer that a loan is offered because the balance is too small. */
    readonly warning?: string;
  }
>('loans');

export interface QrPayment {
  readonly payment: FollowedPayment;
  readonly method: PaymentMethodCode;
  /** Order that contains the picture of the QR code, and the texts and buttons of the page. */
  readonly order: OpenOrder;
}
export const qrHandOver = new StepHandOver<'qr', QrPayment>('qr');

export type OtherNumberRequest =
  | {
      readonly selectedPaymentFlowName: 'recargas' | 'compras';
      /** Page to which the user returns after typing the number of the line that gets the purchase. */
      readonly previousRoute: string;
      /**
       * Receives the typed number, once the back end has confirmed that the line with this number can get the purchase.
       * `notice` is the back end's message for the user.
       */
      readonly onAccepted: (number: string, notice?: string) => void;
    }
  /** No purchase is chosen yet: the purchases page opens next, with all offers for the line with the typed number. */
  | { readonly selectedPaymentFlowName: 'packetsTopups'; readonly previousRoute?: undefined };
/** Data for the page on which the user types the number of another line, which gets the purchase. */
export const otherNumberHandOver = new HandOver<OtherNumberRequest>();

import type { PaymentMethodCode } from '../names/payments';
import type { BackendValue } from '../records/backend';
import type { CheckedTransfer } from '../records/balance-transfers';
import type { OpenBills } from '../records/billing';
import type { AvailableLoans, LoanOffer } from '../records/loans';
import type { AsyncOrderAnswer, LoanConfirmation, OrderDetails, PendingActions } from '../records/orders';
import { HandOver } from '../ui/navigator.service';
import type { Ordered } from './newest-payment';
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
 * page receives its data once, when it is created, and keeps it while later steps lie above it, so the data is still
 * there when the user goes back. A reload loses the data, and the payment returns to the page where it began.
 */

/**
 * Opens the step for choosing a payment method. The step shows the payment that `PaymentStartService` started last in
 * its flow.
 */
export const choiceHandOver = new StepHandOver<'choice', Pick<PaymentStart, 'payment'>>('choice');

/** Opens the page for choosing bills of several accounts. */
export const openBillsHandOver = new HandOver<OpenBills>();

interface Step {
  readonly payment: OrderedPayment | Enrollment;
  readonly method: PaymentMethodCode;
}

/** Order that is paid by card. The order of an enrolment only provides the cards and forms, and has no id. */
export type CardOrder = Ordered<OrderedPayment | Enrollment, OpenOrder>;
export interface CardStep extends CardOrder {
  readonly method: PaymentMethodCode;
  readonly methodLabel: string;
  /** Details of a package or top-up that the choice of the method showed. */
  readonly details?: OrderDetails;
}
/** Opens the step for choosing a card. */
export const cardStepHandOver = new StepHandOver<'cardStep', CardStep>('cardStep');

/** Card, as the check shows it and the payment sends it. */
interface AnyCard {
  readonly numberCard: string;
  readonly expirationMonth: string;
  readonly expirationYear: string;
  readonly cvv?: string;
  /** Name of the brand. */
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
  /** Whether to store the card. */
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
  /** Entry of the method in the details. */
  readonly option: OfferedMethod;
}
/** Purchase on credit: balance, or the package itself. */
export interface LoanVerification extends Step {
  readonly by: 'loan';
  readonly payment: PackagePurchase | TopUp;
  /** Loan that the customer takes, with its own id and price. */
  readonly loan: LoanOffer;
  readonly confirmation: LoanConfirmation;
  /** Whether the loan was offered among the payment methods. It then buys the chosen package unchanged. */
  readonly isListed?: boolean;
  /** Text that explains why this is a loan, if no earlier page did: the chosen balance is too small. */
  readonly warning?: string;
}
/** Top-up with the code of a printed card. It has no method and no amount. */
export interface ScratchCardVerification {
  readonly by: 'scratchCard';
  readonly payment: Omit<TopUp, 'enteredAmount'>;
  readonly barCodeInput: string;
}
/** Transfer of balance to another line. A code confirms it. */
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
/** Payment with the operator's wallet or by QR code. The order says what the check lists and asks for. */
export interface OrderVerification extends Omit<Step, 'payment'> {
  readonly by: 'wallet' | 'qr';
  /** Payment, of which little may be known after the wallet's page. */
  readonly payment: FollowedPayment;
  readonly order: OpenOrder;
  /** Wallet account that pays a bill. Codes are sent to it. */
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

/** Opens the check, whose button pays. */
export const verificationHandOver = new StepHandOver<'verification', Verification>('verification');

interface AccountMethod {
  readonly method: PaymentMethodCode;
  readonly methodLabel: string;
  /**
   * The back end's answer to the order or subscription. It contains the customer's accounts and the form for a new one.
   */
  readonly nequiForm: AsyncOrderAnswer;
}
export interface PayingAccountStep extends AccountMethod {
  readonly payment: OrderedPayment;
  /**
   * Payment as the customer chose it, before the order named its amount. A further order is created from this record.
   */
  readonly asked: OrderedPayment;
  readonly option: OfferedMethod;
}
/** Account to be stored for later bills. */
export interface AddingAccountStep extends AccountMethod {
  readonly payment?: undefined;
  /** Number of accounts that Wompi had stored for the customer before they add this one. */
  readonly wompiSubscriptionCount?: number;
}
export type AccountStep = PayingAccountStep | AddingAccountStep;
/** Opens the page for choosing or entering an account at a bank or wallet. */
export const accountStepHandOver = new StepHandOver<'accountStep', AccountStep>('accountStep');

export interface BankStep extends Ordered<OrderedPayment, AsyncOrderAnswer> {
  readonly option: OfferedMethod;
  /** Details of a package or top-up that the choice of the method showed. */
  readonly details?: OrderDetails;
}
/** Opens the form that a bank or wallet requires before the payment, or the question for the code that pays. */
export const bankFormHandOver = new StepHandOver<'bankForm', BankStep>('bankForm');

export interface TransactionProgress {
  readonly payment: FollowedPayment;
  /** Undefined after a return link that doesn't name the method. */
  readonly method?: PaymentMethodCode;
  readonly purchaseOrderId: string;
  readonly redirectUrl?: BackendValue<string> | null;
  /** True if the order is still pending after as many status requests as the back end asked for. */
  readonly isTokenBoxBanColumbiaTokenisedCardPay?: boolean;
  /** Failure of the confirmation that pays. The order may be paid all the same, unless the confirmation was refused. */
  readonly asyncDaviplataTransactionStatusFailed?: unknown;
  /** True if an outside page has led back to the app. */
  readonly isRequestFromDeeplink?: boolean;
  /** Wallet account that pays a bill. */
  readonly payerAccount?: string;
  /** Proof of the customer's consent, which the wallet's page adds to the return link. */
  readonly norvoMoneyCode?: string;
}

interface Accepted {
  readonly method: PaymentMethodCode;
  /** Instructions for the user, and the time for which the app waits. */
  readonly actions: PendingActions;
}
/** Order that the user accepts in the bank's app. The confirmation that follows in this app pays it. */
export interface PaymentConfirmation extends Accepted {
  readonly payment: FollowedPayment;
  readonly purchaseOrderId: string;
}
/** Account that will pay later bills. */
export interface SubscriptionConfirmation extends Accepted {
  readonly payment?: undefined;
  /** Phone number of a Nequi account, and its token. */
  readonly numberSubscription?: string;
  readonly tokenId?: string;
  /** Processor's page, on which the user accepts all accounts except those at Nequi. */
  readonly redirectUrl?: string;
  /** Number of accounts that the processor had stored before the user opened its page. Set once they have returned. */
  readonly accountsBefore?: string;
}
/**
 * Opens the page that follows a payment made elsewhere, such as on a bank's page or in a wallet's app. If `actions` is
 * set, the user accepts the payment there and then confirms it here.
 */
export const progressHandOver = new StepHandOver<
  'progress',
  TransactionProgress | PaymentConfirmation | SubscriptionConfirmation
>('progress');

/** Opens the page for choosing a loan. */
export const loansHandOver = new StepHandOver<
  'loans',
  Pick<LoanVerification, 'payment' | 'method'> & {
    readonly loans: AvailableLoans;
    /** Text that explains why a loan is offered: the chosen balance is too small. */
    readonly warning?: string;
  }
>('loans');

export interface QrPayment {
  readonly payment: FollowedPayment;
  readonly method: PaymentMethodCode;
  /** Order with the picture of the code, and the page's texts and buttons. */
  readonly order: OpenOrder;
}
/** Opens the page that shows the QR code of an order. */
export const qrHandOver = new StepHandOver<'qr', QrPayment>('qr');

export type NumberWish =
  | {
      readonly selectedPaymentFlowName: 'recargas' | 'compras';
      /** Page to which the user returns. */
      readonly previousRoute: string;
      /** Receives the typed number once the back end has accepted it. `notice` is the back end's message. */
      readonly take: (number: string, notice?: string) => void;
    }
  /** Shows all offers for the typed line. */
  | { readonly selectedPaymentFlowName: 'packetsTopups'; readonly previousRoute?: undefined };
/** Opens the page for typing the number of another line. */
export const otherNumberHandOver = new HandOver<NumberWish>();

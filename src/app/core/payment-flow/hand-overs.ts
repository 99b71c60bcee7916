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
 * What the steps of a payment hand to each other: in memory alone, for cards and codes are among it. A page takes
 * it once, when it is made, and keeps it while later steps lie above it; so going back finds it unchanged.
 * After a reload there is none, and the payment ends where it began.
 */

/** To the choice of the method, which then follows the latest start of its flow. */
export const choiceHandOver = new StepHandOver<'choice', Pick<PaymentStart, 'payment'>>('choice');

/** To the page on which bills of several accounts are chosen. */
export const openBillsHandOver = new HandOver<OpenBills>();

interface Step {
  readonly payment: OrderedPayment | Enrollment;
  readonly method: PaymentMethodCode;
}

/** The order of an enrolment holds the cards and forms, and has no id. */
export type CardOrder = Ordered<OrderedPayment | Enrollment, OpenOrder>;
export interface CardStep extends CardOrder {
  readonly method: PaymentMethodCode;
  readonly methodLabel: string;
  /** What the choice of the method showed of a package or top-up. */
  readonly details?: OrderDetails;
}
/** To the step that chooses a card. */
export const cardStepHandOver = new StepHandOver<'cardStep', CardStep>('cardStep');

/** A card as the check of the data shows it and the payment sends it. */
interface AnyCard {
  readonly numberCard: string;
  readonly expirationMonth: string;
  readonly expirationYear: string;
  readonly cvv?: string;
  /** The brand's name. */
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
  /** The card is to be stored. */
  readonly createPaymentToken: boolean;
}
export type ChosenCard = ChosenStoredCard | ChosenNewCard;

export interface CardVerification extends Step {
  readonly by: 'card';
  readonly order: OpenOrder;
  readonly card: ChosenCard;
  /** Later bills are to be paid automatically. */
  readonly enrollMe?: boolean;
}
/** From the balance or with the bill: bought at once, without an order. */
export interface DirectVerification extends Step {
  readonly by: 'line';
  readonly payment: PackagePurchase | TopUp;
  readonly details: OrderDetails;
  /** The method's entry in the details. */
  readonly option: OfferedMethod;
}
/** Bought on credit: balance, or the package itself. */
export interface LoanVerification extends Step {
  readonly by: 'loan';
  readonly payment: PackagePurchase | TopUp;
  /** What is borrowed, under its own id and for its own price. */
  readonly loan: LoanOffer;
  readonly confirmation: LoanConfirmation;
  /** Offered among the methods, for the package as it is, and not as a loan of its own. */
  readonly isListed?: boolean;
  /** Why it is a loan, where nothing was said of that yet: the balance that was chosen is too small. */
  readonly warning?: string;
}
/** A top-up with the code of a printed card; it has no method and no amount. */
export interface ScratchCardVerification {
  readonly by: 'scratchCard';
  readonly payment: Omit<TopUp, 'enteredAmount'>;
  readonly barCodeInput: string;
}
/** Balance for another line, which a code confirms. */
export interface TransferVerification extends Omit<Step, 'payment'> {
  readonly by: 'transfer';
  readonly payment: BalanceTransfer;
  readonly order: CheckedTransfer;
}
/** On PayPal's page, which opens after the check. */
export interface PaypalVerification extends Step {
  readonly by: 'paypal';
  readonly payment: OrderedPayment;
  readonly order: OpenOrder;
}
/** By the operator's wallet, or by QR code: the order says what the check lists and asks for. */
export interface OrderVerification extends Omit<Step, 'payment'> {
  readonly by: 'wallet' | 'qr';
  /** Little may be known of it after the wallet's page. */
  readonly payment: FollowedPayment;
  readonly order: OpenOrder;
  /** The wallet account that pays a bill: codes go there. */
  readonly payerAccount?: string;
  /** With it the wallet has allowed the payment, on its own page. */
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

/** To the check of the data, from which money moves. */
export const verificationHandOver = new StepHandOver<'verification', Verification>('verification');

interface AccountMethod {
  readonly method: PaymentMethodCode;
  readonly methodLabel: string;
  /** The order, or the subscription, with the customer's accounts and the form of a new one. */
  readonly nequiForm: AsyncOrderAnswer;
}
export interface PayingAccountStep extends AccountMethod {
  readonly payment: OrderedPayment;
  /** The payment as the customer chose it: another order is made from it. */
  readonly asked: OrderedPayment;
  readonly option: OfferedMethod;
}
/** The account is stored for later bills. */
export interface AddingAccountStep extends AccountMethod {
  readonly payment?: undefined;
  /** How many Wompi has of the customer before. */
  readonly wompiSubscriptionCount?: number;
}
export type AccountStep = PayingAccountStep | AddingAccountStep;
/** To the page on which an account at a bank or wallet is chosen or entered. */
export const accountStepHandOver = new StepHandOver<'accountStep', AccountStep>('accountStep');

export interface BankStep extends Ordered<OrderedPayment, AsyncOrderAnswer> {
  readonly option: OfferedMethod;
  /** What the choice of the method showed of a package or top-up. */
  readonly details?: OrderDetails;
}
/** To the form that a bank or wallet wants filled in before it takes the payment, or to the code that pays there. */
export const bankFormHandOver = new StepHandOver<'bankForm', BankStep>('bankForm');

export interface TransactionProgress {
  readonly payment: FollowedPayment;
  /** None when a link led back here that doesn't say it. */
  readonly method?: PaymentMethodCode;
  readonly purchaseOrderId: string;
  readonly redirectUrl?: BackendValue<string> | null;
  /** The app has asked as often as it was told, and the order is still pending. */
  readonly isTokenBoxBanColumbiaTokenisedCardPay?: boolean;
  /** Why the confirmation that pays failed: the order may be paid all the same, unless it was refused. */
  readonly asyncDaviplataTransactionStatusFailed?: unknown;
  /** The outside page has led back to the app. */
  readonly isRequestFromDeeplink?: boolean;
  /** The wallet account that pays a bill. */
  readonly payerAccount?: string;
  /** With it the wallet's page sends the customer back. */
  readonly norvoMoneyCode?: string;
}

interface Accepted {
  readonly method: PaymentMethodCode;
  /** What the user is told to do, and for how long the app waits. */
  readonly actions: PendingActions;
}
/** An order that the user accepts in the bank's app. It is paid by what follows here. */
export interface PaymentConfirmation extends Accepted {
  readonly payment: FollowedPayment;
  readonly purchaseOrderId: string;
}
/** An account that is to pay later bills. */
export interface SubscriptionConfirmation extends Accepted {
  readonly payment?: undefined;
  /** Nequi's phone, and its token. */
  readonly numberSubscription?: string;
  readonly tokenId?: string;
  /** The processor's page, on which all others are accepted. */
  readonly redirectUrl?: string;
  /** How many there were at the processor, once the user has been there. */
  readonly accountsBefore?: string;
}
/**
 * To the page that follows what is paid elsewhere: on a bank's page, in a wallet's app. With `actions`, the user accepts
 * there and then confirms here.
 */
export const progressHandOver = new StepHandOver<
  'progress',
  TransactionProgress | PaymentConfirmation | SubscriptionConfirmation
>('progress');

/** To the page on which a loan is chosen. */
export const loansHandOver = new StepHandOver<
  'loans',
  Pick<LoanVerification, 'payment' | 'method'> & {
    readonly loans: AvailableLoans;
    /** Why a loan is offered: the balance that was chosen is too small. */
    readonly warning?: string;
  }
>('loans');

export interface QrPayment {
  readonly payment: FollowedPayment;
  readonly method: PaymentMethodCode;
  /** With the picture of the code, and the page's texts and buttons. */
  readonly order: OpenOrder;
}
/** To the page that shows the QR code of an order. */
export const qrHandOver = new StepHandOver<'qr', QrPayment>('qr');

export type NumberWish =
  | {
      readonly selectedPaymentFlowName: 'recargas' | 'compras';
      /** The page that asks, to which the way leads back. */
      readonly previousRoute: string;
      /** Takes the number, as typed, once the back end has accepted it; `notice` is what it says to that. */
      readonly take: (number: string, notice?: string) => void;
    }
  /** All offers are to be that line's. */
  | { readonly selectedPaymentFlowName: 'packetsTopups'; readonly previousRoute?: undefined };
/** To the page on which the number of another line is typed. */
export const otherNumberHandOver = new HandOver<NumberWish>();

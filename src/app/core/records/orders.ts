import type { PaymentMethodCode } from '../names/payments';
import type { BackendAction, BackendField, BackendResponse, BackendValue, ListOf } from './backend';
import type { PaidTogether } from './billing';
import type { BillingDataForm, CardFormField, CardForms, SignUpForm, StoredCard, TermsLine } from './cards';
import type { OfferProduct, Price } from './offers';

// What is paid, and how it can be paid

export interface LoanConfirmation extends CheckTitles {
  /** What is said when the balance is too small. */
  message?: BackendValue<string> | null;
  loanAmount?: BackendValue<number | string> | null;
  otpTemplateId?: string | null;
  actions?: Record<string, BackendAction | undefined | null> | null;
  [text: string]: unknown;
}

export interface PaymentMethodOption {
  paymentMethodName?: PaymentMethodCode | null;
  label?: string | null;
  show?: boolean | null;
  /** Of the balance: how much there is, and whether it covers the price. */
  description?: (BackendValue & { validForPurchase?: boolean | null }) | null;
  /** May pay purchases that renew themselves. */
  isRecurrent?: boolean | null;
  offerId?: string | number | null;
  /** Paid in the bank's own app. */
  isNative?: boolean | null;
  /** A purchase from the balance needs a one-time code. */
  otpRequired?: boolean | null;
  confirmation?: LoanConfirmation | null;
  forms?: unknown;
  actions?: Record<string, BackendAction | undefined | null> | null;
}

/** Keyed by method, in display order. */
export type PaymentMethodMap = Record<string, PaymentMethodOption | undefined | null>;

interface StoredAccountMethod {
  maskedAccountId?: BackendValue<string> | null;
  cardBrand?: BackendValue<string> | null;
  offerId?: string | number | null;
  tokenId?: BackendValue<string> | null;
  isNative?: boolean | null;
}

/** A stored method with which this very order can be paid at one tap. */
export interface OneClickPaymentOffer {
  show?: boolean | null;
  titles?: {
    paymentMethodTitle?: BackendValue<string> | null;
    bannerTitle?: BackendValue<string> | null;
    billingDataTitle?: BackendValue<string> | null;
  } | null;
  paymentMethod?: {
    creditCard?: StoredCard | null;
    Async_Nequi?: StoredAccountMethod | null;
    Async_Bancolombia?: StoredAccountMethod | null;
  } | null;
  params?: OrderParams | null;
  forms?: ListOf<{ billingDataForm?: BillingDataForm | null }>;
  actions?: { submit?: BackendAction | null; changeBillingData?: BackendAction | null } | null;
}

export interface FrequencyOption {
  /** Preselected. */
  value?: boolean | null;
  label?: string | null;
  show?: boolean | null;
}

/** The component that asks for a one-time code before a purchase from the balance. */
export interface CodeComponent {
  script?: string | null;
  tagHtml?: string | null;
  slug?: string | null;
  feature?: string | null;
}

export interface OrderDetailsConfig {
  actions?: {
    /** The methods in the first element, or a notice in place of any method. */
    paymentMethods?: ListOf<PaymentMethodMap> | BackendValue<string>;
    purchaseFrecuency?:
      | (BackendValue<string> & {
          description?: string | null;
          options?: { once?: FrequencyOption | null; recurrent?: FrequencyOption | null } | null;
        })
      | null;
    fullDescription?: BackendAction | null;
    changeMsisdn?: BackendAction | null;
    /** Where to top up when the balance is too small. */
    rechargeMessage?: BackendAction | null;
  } | null;
  oneClickPayment?: OneClickPaymentOffer | null;
  /** Folder of the images of `include`. */
  imagePath?: string | null;
  otpWc?: CodeComponent | null;
  /** Names the message in which a one-time code is sent. */
  otpTemplateId?: string | null;
}

/** A package or top-up, before a method is chosen. */
export type OrderDetails = BackendResponse<
  {
    detail?: BackendValue<string> | null;
    validity?: BackendValue<string> | null;
    msisdn?: BackendValue<string> | null;
    subtotalAmount?: BackendValue | null;
    tax?: BackendValue | null;
    amount?: OfferProduct['price'];
    period?: BackendValue<string> | null;
    include?: (BackendValue & { tags?: { imageName?: ListOf<string> } | null }) | null;
    offerName?: BackendValue<string> | null;
  },
  OrderDetailsConfig
>;

/** A bill, before a method is chosen. */
export type InvoiceOrderDetails = BackendResponse<
  {
    productType?: BackendValue<string> | null;
    period?: BackendValue<string> | null;
    validity?: BackendValue<string> | null;
    accountId?: BackendValue<string> | null;
    /** Written like this. */
    acountNumber?: BackendValue<string> | null;
    dueAmount?: BackendValue<number | string> | null;
    invoiceAmount?: BackendValue<number | string> | null;
    invoiceId?: BackendValue<string> | null;
  },
  OrderDetailsConfig
>;

// The purchase order

export interface OrderParams {
  purchaseorderId?: string | null;
  /** The payment gateway's device-fingerprint script. */
  fingerPrint?: { link?: string | null } | null;
}

/** An order of a bill or top-up has an amount and an account, an order of a package its offer. */
export interface PurchaseOrderRequest {
  amount?: number | string;
  accountNumber?: string;
  isPartialPayment?: boolean;
  /** Bills of several accounts, whose sum is the amount. */
  invoices?: PaidTogether;
  offerId?: string | number;
  /** The method; some countries and methods have it under the second name. */
  paymentMethod?: PaymentMethodCode;
  paymentMethodName?: PaymentMethodCode;
  deviceId: string;
}

/** Asks whether later bills are to be paid automatically. */
export interface EnrollmentQuestion {
  show?: boolean | null;
  title?: string | null;
  description?: string | null;
  actions?: { enableEnrollment?: BackendAction | null; cancel?: BackendAction | null } | null;
}

/** Headings of the last check, in place of the app's own. */
export interface CheckTitles {
  orderDetailsTitle?: BackendValue<string> | null;
  paymentMethodsTitle?: BackendValue<string> | null;
}

/** What the last check of an order for the operator's wallet or a QR code says. */
export interface OrderConfirmation extends CheckTitles {
  confirmationTitle?: BackendValue<string> | null;
  invoiceDetails?: BackendValue<string> | null;
  /** Names the message in which a one-time code is sent. */
  otpTemplateId?: string | null;
  actions?: Record<string, BackendAction | undefined | null> | null;
}

/** What the operator's wallet asks for. */
export interface WalletForms {
  /** Its PIN, and a one-time code. */
  norvoMoneyForm?: { code?: CodeField | null; otp?: BackendField | null } | null;
  /** For a line that has no account there. */
  infoMessage?: {
    description?: BackendValue<string> | null;
    actions?: { register?: BackendAction | null; change?: BackendAction | null } | null;
  } | null;
}
export type OrderForms = CardForms & WalletForms;

export interface PurchaseOrderConfig extends CheckTitles {
  /** What the choice of a card says. */
  title?: BackendValue<string> | null;
  description?: BackendValue<string> | string | null;
  params?: OrderParams | null;
  /** One record, or a list of records with one form each. */
  forms?: OrderForms | ListOf<OrderForms>;
  confirmation?: OrderConfirmation | null;
  /** False when the line has no account at the wallet that is to pay. */
  isValidNorvoMoneyAccount?: boolean | null;
  tokenizedCards?: ListOf<StoredCard>;
  cards?: { tokenizedCards?: ListOf<StoredCard> } | null;
  actions?: Record<string, BackendAction | undefined | null> | null;
  /** How the check of the data names the method. */
  paymentMethod?: BackendValue<string> | null;
  /** The user must sign in with a password first. */
  message?: string | null;
  popupEnrollment?: EnrollmentQuestion | null;
  termsAndConditions?: TermsLine | null;
  /** Of an enrolment: what its last step says. */
  summary?: { title?: BackendValue<string> | null; description?: string | null; note?: string | null } | null;
}

export type PurchaseOrder = BackendResponse<Record<string, BackendValue | undefined | null>, PurchaseOrderConfig>;

/** The card that pays an order. Number and code are encrypted. */
export interface CardPaymentRequest {
  deviceId?: string;
  /** A stored card. */
  tokenizedCardId?: string;
  cvv?: string;
  /** Data of the electronic invoice. */
  billingData?: Partial<Record<'fullname' | 'nit' | 'address' | 'email' | 'identificationNumber', string>>;
  /** The record of a new card. */
  [field: string]: unknown;
}

// Confirmed by an account at a bank or wallet

/** The order of a bill or top-up has an amount, that of a package its offer. */
export interface AsyncOrderRequest {
  amount?: number | string;
  isPartialPayment?: boolean;
  /** Bills of several accounts, whose sum is the amount. */
  invoices?: PaidTogether;
  offerId?: string | number;
  /** The method; wallets have it under the second name. */
  paymentMethod?: PaymentMethodCode;
  paymentMethodName?: PaymentMethodCode;
  deviceId: string;
  /** The wallet that pays a bill, with its dialling prefix. */
  payerAccount?: string;
  isNative?: boolean;
}

/** Has PayPal's page opened for an order. */
export interface PaypalRequest {
  deviceId: string;
  billingData: Record<'fullname' | 'nit' | 'address' | 'email', string>;
}

/** Confirms an order at the operator's wallet, with what the order asks for. */
export interface WalletConfirmation {
  purchaseorderId: string;
  paymentMethodName: PaymentMethodCode;
  /** The PIN, or what the wallet gave for its leave on its own page. */
  code?: string;
  /** The one-time code. */
  verificationCode?: string;
  msisdn?: string;
  billingData?: CardPaymentRequest['billingData'];
}

export interface AsyncOrderUpdate {
  paymentMethod: PaymentMethodCode;
  deviceId?: string;
  /** The phone or masked account that pays, and its token when it is stored. */
  numberSubscription?: string;
  tokenId?: string;
  /** Paid in the bank's own app, and whether the user has done so there. */
  isNative?: boolean;
  confirmSubscription?: boolean;
  amount?: number | string;
  isPartialPayment?: boolean;
  offerId?: string | number;
  /** Bancolombia's body is made by its own form. */
  [field: string]: unknown;
}

/** An account at a bank or wallet that the customer has subscribed before. */
export interface SubscribedAccount {
  /** `value` names it in requests. */
  maskedAccountId?: BackendValue<string> | null;
  tokenId?: BackendValue<string> | null;
}

/** What a new account takes, and whether it is to be kept. */
export interface AccountForms extends Omit<BankForms, 'asyncForm'> {
  newSubscription?:
    | ({ showForm?: boolean | null } & Partial<
        Record<
          'documentType' | 'documentNumber' | 'nameSubscription' | 'email' | 'numberSubscription',
          BackendField | null
        >
      >)
    | null;
  /** Bancolombia's own. */
  asyncForm?:
    | (NonNullable<BankForms['asyncForm']> & {
        rememberSubscription?: (BackendField & { defaultValue?: string | boolean | null }) | null;
        security?: { title?: string | null; description?: string | null } | null;
      })
    | null;
  signUpForm?: SignUpForm | null;
}

/** What the user has to do in the bank's app or on its page, and how the app waits for it. */
export interface PendingActions {
  /** The way out, with the question that it asks. */
  home?:
    (BackendAction & { options?: { cancel?: BackendAction | null; continue?: BackendAction | null } | null }) | null;
  /** Minutes after which the app goes on by itself. */
  timerDuration?: BackendValue<number | string> | null;
  title?: BackendValue<string> | null;
  description?: BackendValue<string> | null;
  submit?: BackendAction | null;
  /** Leads to the bank's app; seconds later its button is the one that confirms. */
  redirect?: (BackendAction & { timerDuration?: number | string | null }) | null;
  animation?: { url?: string | null; class?: string | null } | null;
}

/** What a bank or wallet wants to know of who pays. */
export type BankFormField =
  | 'bankList'
  | 'customerType'
  | 'customerName'
  | 'documentType'
  | 'documentNumber'
  | 'email'
  | 'address'
  | 'phoneNumber';

export interface BankForms {
  /** The fields are asked for. Else they are known, and sent as they came. */
  showForm?: boolean | null;
  asyncForm?: Partial<Record<BankFormField, CardFormField | null>> | null;
  /** The code that pays. */
  otpForm?: CodeField | null;
}

/** An account that is added to pay later bills: entered, then proven by a code or at the processor, then confirmed. */
export interface SubscriptionUpdate {
  paymentMethod: PaymentMethodCode;
  deviceId: string;
  confirmSubscription: boolean;
  /** Nequi's phone, the code that was sent there, and the token that the code brought. */
  numberSubscription?: string;
  verificationCode?: string;
  tokenId?: string;
  documentType?: string;
  documentNumber?: string;
  email?: string;
}

export type AsyncOrderAnswer = BackendResponse<
  {
    purchaseOrderId?: BackendValue<string> | null;
    redirectUrl?: BackendValue<string> | null;
    tokenId?: BackendValue<string> | null;
    offerId?: BackendValue<string | number> | null;
  },
  Omit<PurchaseOrderConfig, 'forms'> & {
    accounts?: { previousAccounts?: ListOf<SubscribedAccount> } | null;
    forms?: (AccountForms & OrderForms) | null;
    pending?: { show?: boolean | null; actions?: PendingActions | null } | null;
    /** The heading of the form. */
    confirmationTitle?: BackendValue<string> | null;
  }
>;

// How the order ended

/** Any other word means that the order is pending. Which states are final differs between flows. */
export type OrderState =
  'FULFILLMENT_COMPLETE' | 'PAYMENT_COMPLETE' | 'FULFILLMENT_NON_COMPLETE' | 'PAYMENT_NON_COMPLETE' | (string & {});

interface ResultText {
  title?: string | null;
  body?: string | null;
}

export interface OrderResultConfig {
  message?: ResultText | null;
  description?: ResultText | null;
  /** Of an enrolment: "failed" when it was refused, "warning" while it is still checked. */
  status?: string | { stateOrder?: OrderState | null } | null;
  actions?: {
    home?: (BackendAction & { setupFavorite?: boolean | null; tabClass?: string | null }) | null;
    signout?: (BackendAction & { timerDuration?: BackendValue<number | string> | null }) | null;
    submit?: BackendAction | null;
  } | null;
  /** How often and how long apart (in seconds) to ask for the status. */
  options?: { retries?: BackendValue<number | string> | null; retryTime?: BackendValue<number | string> | null } | null;
}

export type OrderStatus = BackendResponse<
  {
    stateOrder?: BackendValue<OrderState> | null;
    transactionId?: BackendValue<string> | null;
    orderId?: BackendValue<string> | null;
    numberReference?: BackendValue<string> | null;
    numberAccess?: BackendValue<string> | null;
    /** What was paid, as the summary lists it. */
    [detail: string]: unknown;
  },
  OrderResultConfig
>;

/** Without such a status the enrolment worked. */
export type EnrollmentResult = BackendResponse<
  {
    invoice?: Record<string, BackendValue | undefined | null> | null;
    enrollment?:
      ({ enrollmentId?: BackendValue<string> | null } & Record<string, BackendValue | undefined | null>) | null;
  },
  OrderResultConfig
>;

// Paid from the balance, as a loan or with the bill: bought at once, without an order

export interface BalancePurchaseRequest {
  packageId: string | number;
  paymentAmount: number | string;
  paymentCurrencyId?: string;
  paymentMethodName: PaymentMethodCode;
  otpValidation?: { status: string; token: string };
  /** Of "invoiceChargeSecurity". */
  verificationCode?: string;
}

/** A top-up that goes onto the invoice. */
export interface InvoiceTopUpRequest {
  targetMsisdn: string;
  /** As the order's details gave it. */
  amount: ListOf<Price> | Price | number | string;
  paymentMethodName: PaymentMethodCode;
  verificationCode?: string;
}

/** A field for a code, which may count for some minutes only. */
export interface CodeField extends BackendField {
  title?: BackendValue<string> | null;
  /** Stands under the field. */
  description?: BackendValue<string> | null;
  timerDuration?: BackendValue<number | string> | null;
  /** What stands before the time that is left, and in its place afterwards. */
  timerLabelDuration?: BackendValue<string> | null;
  timerMessage?: BackendValue<string> | null;
}

/** What is asked for when the back end has sent a one-time code. */
export type CodeTemplate = BackendResponse<
  unknown,
  {
    title?: BackendValue<string> | null;
    description?: BackendValue<string> | null;
    /** The code, PIN or account, and a one-time code that goes with it. */
    forms?: { code?: CodeField | null; otp?: BackendField | null } | null;
    actions?: Record<string, BackendAction | undefined | null> | null;
  }
>;

export type BalancePurchase = BackendResponse<
  {
    /** `value` tells whether it worked. Absent while the purchase is under way. */
    result?: BackendValue<boolean> | null;
    transactionId?: string | null;
    transactionDetails?: Record<string, BackendValue | undefined | null> | null;
    paymentMethod?: BackendValue<string> | null;
    error?: unknown;
  },
  OrderResultConfig
>;

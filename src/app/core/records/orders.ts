import type { PaymentMethodCode } from '../names/payments';
import type { BackendAction, BackendField, BackendResponse, BackendValue } from './backend';
import type { BillingDataForm, CardForms, StoredCard, TermsLine } from './cards';
import type { Price } from './offers';

// What is paid, and how it can be paid

export interface LoanConfirmation {
  /** What is said when the balance is too small. */
  message?: BackendValue<string>;
  loanAmount?: BackendValue<number | string>;
  otpTemplateId?: string;
  actions?: Record<string, BackendAction | undefined>;
  [text: string]: unknown;
}

export interface PaymentMethodOption {
  paymentMethodName: PaymentMethodCode;
  label?: string;
  show?: boolean;
  /** Of the balance: how much there is, and whether it covers the price. */
  description?: BackendValue & { validForPurchase?: boolean };
  /** May pay purchases that renew themselves. */
  isRecurrent?: boolean;
  offerId?: string | number;
  /** Paid in the bank's own app. */
  isNative?: boolean;
  /** A purchase from the balance needs a one-time code. */
  otpRequired?: boolean;
  confirmation?: LoanConfirmation;
  forms?: unknown;
  actions?: Record<string, BackendAction | undefined>;
}

/** Keyed by method, in display order. */
export type PaymentMethodMap = Record<string, PaymentMethodOption | undefined>;

interface StoredAccountMethod {
  maskedAccountId?: BackendValue<string>;
  cardBrand?: BackendValue<string>;
  offerId?: string | number;
  tokenId?: BackendValue<string>;
  isNative?: boolean;
}

/** A stored method with which this very order can be paid at one tap. */
export interface OneClickPaymentOffer {
  show?: boolean;
  titles?: {
    paymentMethodTitle?: BackendValue<string>;
    bannerTitle?: BackendValue<string>;
    billingDataTitle?: BackendValue<string>;
  };
  paymentMethod?: {
    creditCard?: StoredCard;
    Async_Nequi?: StoredAccountMethod;
    Async_Bancolombia?: StoredAccountMethod;
  };
  params?: OrderParams;
  forms?: { billingDataForm?: BillingDataForm }[];
  actions?: { submit?: BackendAction; changeBillingData?: BackendAction };
}

export interface FrequencyOption {
  /** Preselected. */
  value?: boolean;
  label?: string;
  show?: boolean;
}

/** The component that asks for a one-time code before a purchase from the balance. */
export interface CodeComponent {
  script?: string;
  tagHtml?: string;
  slug?: string;
  feature?: string;
}

export interface OrderDetailsConfig {
  actions?: {
    /** The methods in the first element, or a notice in place of any method. */
    paymentMethods?: PaymentMethodMap[] | BackendValue<string>;
    purchaseFrecuency?: BackendValue<string> & {
      description?: string;
      options?: { once?: FrequencyOption; recurrent?: FrequencyOption };
    };
    fullDescription?: BackendAction;
    changeMsisdn?: BackendAction;
    /** Where to top up when the balance is too small. */
    rechargeMessage?: BackendAction;
  };
  oneClickPayment?: OneClickPaymentOffer;
  /** Folder of the images of `include`. */
  imagePath?: string;
  otpWc?: CodeComponent;
  /** Names the message in which a one-time code is sent. */
  otpTemplateId?: string;
}

/** A package or top-up, before a method is chosen. */
export type OrderDetails = BackendResponse<
  {
    detail?: BackendValue<string>;
    validity?: BackendValue<string>;
    msisdn?: BackendValue<string>;
    subtotalAmount?: BackendValue;
    tax?: BackendValue;
    amount?: BackendValue<Price[]>;
    period?: BackendValue<string>;
    include?: BackendValue & { tags?: { imageName?: string[] } };
    offerName?: BackendValue<string>;
  },
  OrderDetailsConfig
>;

/** A bill, before a method is chosen. */
export type InvoiceOrderDetails = BackendResponse<
  {
    productType?: BackendValue<string>;
    period?: BackendValue<string>;
    validity?: BackendValue<string>;
    accountId?: BackendValue<string>;
    /** Written like this. */
    acountNumber?: BackendValue<string>;
    dueAmount?: BackendValue<number>;
    invoiceAmount?: BackendValue<number>;
    invoiceId?: BackendValue<string>;
  },
  OrderDetailsConfig
>;

// The purchase order

export interface OrderParams {
  purchaseorderId?: string;
  /** The payment gateway's device-fingerprint script. */
  fingerPrint?: { link?: string };
}

/** An order of a bill or top-up has an amount and an account, an order of a package its offer. */
export interface PurchaseOrderRequest {
  amount?: number | string;
  accountNumber?: string;
  isPartialPayment?: boolean;
  offerId?: string | number;
  /** The method; some countries and methods have it under the second name. */
  paymentMethod?: PaymentMethodCode;
  paymentMethodName?: PaymentMethodCode;
  deviceId: string;
}

/** Asks whether later bills are to be paid automatically. */
export interface EnrollmentQuestion {
  show?: boolean;
  title?: string;
  description?: string;
  actions?: { enableEnrollment?: BackendAction; cancel?: BackendAction };
}

/** Headings of the last check, in place of the app's own. */
export interface CheckTitles {
  orderDetailsTitle?: BackendValue<string>;
  paymentMethodsTitle?: BackendValue<string>;
}

export interface PurchaseOrderConfig extends CheckTitles {
  /** What the choice of a card says. */
  title?: BackendValue<string>;
  description?: string;
  params?: OrderParams;
  /** One record, or a list of records with one form each. */
  forms?: CardForms | CardForms[];
  tokenizedCards?: StoredCard[];
  cards?: { tokenizedCards?: StoredCard[] };
  actions?: Record<string, BackendAction | undefined>;
  /** The user must sign in with a password first. */
  message?: string;
  popupEnrollment?: EnrollmentQuestion;
  termsAndConditions?: TermsLine;
  /** Of an enrolment: what its last step says. */
  summary?: { title?: BackendValue<string>; description?: string; note?: string };
}

export type PurchaseOrder = BackendResponse<Record<string, BackendValue | undefined>, PurchaseOrderConfig>;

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

export type AsyncOrderAnswer = BackendResponse<
  { purchaseOrderId?: BackendValue<string>; redirectUrl?: BackendValue<string>; tokenId?: BackendValue<string> },
  PurchaseOrderConfig & {
    /** What the user has to do in the bank's app or on its page, and for how long the app waits. */
    pending?: { show?: boolean; actions?: Record<string, (BackendAction & { timerDuration?: unknown }) | undefined> };
  }
>;

// How the order ended

/** Any other word means that the order is pending. Which states are final differs between flows. */
export type OrderState =
  'FULFILLMENT_COMPLETE' | 'PAYMENT_COMPLETE' | 'FULFILLMENT_NON_COMPLETE' | 'PAYMENT_NON_COMPLETE' | (string & {});

interface ResultText {
  title?: string;
  body?: string;
}

export interface OrderResultConfig {
  message?: ResultText;
  description?: ResultText;
  /** Of an enrolment: "failed" when it was refused. */
  status?: string | { stateOrder?: OrderState };
  actions?: {
    home?: BackendAction & { setupFavorite?: boolean; tabClass?: string };
    signout?: BackendAction & { timerDuration?: BackendValue<number> };
    submit?: BackendAction;
  };
  /** How often and how long apart (in seconds) to ask for the status. */
  options?: { retries?: BackendValue<number | string>; retryTime?: BackendValue<number | string> };
}

export type OrderStatus = BackendResponse<
  {
    stateOrder?: BackendValue<OrderState>;
    transactionId?: BackendValue<string>;
    orderId?: BackendValue<string>;
    numberReference?: BackendValue<string>;
    numberAccess?: BackendValue<string>;
    /** What was paid, as the summary lists it. */
    [detail: string]: unknown;
  },
  OrderResultConfig
>;

/** Without a status the enrolment worked. */
export type EnrollmentResult = BackendResponse<
  {
    invoice?: Record<string, BackendValue | undefined>;
    enrollment?: { enrollmentId?: BackendValue<string> } & Record<string, BackendValue | undefined>;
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
  amount: Price[] | number | string;
  paymentMethodName: PaymentMethodCode;
  verificationCode?: string;
}

/** What is asked for when the back end has sent a one-time code. */
export type CodeTemplate = BackendResponse<
  unknown,
  {
    title?: BackendValue<string>;
    description?: BackendValue<string>;
    forms?: { code?: BackendField; otp?: BackendField };
    actions?: Record<string, BackendAction | undefined>;
  }
>;

export type BalancePurchase = BackendResponse<
  {
    /** `value` tells whether it worked. Absent while the purchase is under way. */
    result?: BackendValue<boolean>;
    transactionId?: string;
    transactionDetails?: Record<string, BackendValue | undefined>;
    paymentMethod?: BackendValue<string>;
    error?: unknown;
  },
  OrderResultConfig
>;

import type { PaymentMethodCode } from '../names/payments';
import type { BackendAction, BackendField, BackendResponse, BackendValue, ListOf } from './backend';
import type { PaidTogether } from './billing';
import type { BillingDataForm, CardFormField, CardForms, SignUpForm, StoredCard, TermsLine } from './cards';
import type { OfferProduct, Price } from './offers';

// Details of a purchase or bill, and the methods to pay for it

export interface LoanConfirmation extends CheckTitles {
  /** Message for customers whose balance is too small for the purchase. */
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
  /**
   * Balance from which this method pays. `validForPurchase` tells whether it covers the price. Missing if the method
   * doesn't pay from a balance.
   */
  description?: (BackendValue & { validForPurchase?: boolean | null }) | null;
  /** True if the method can also pay for packages that renew themselves. */
  isRecurrent?: boolean | null;
  offerId?: string | number | null;
  /** True if the customer pays in the bank's own app. */
  isNative?: boolean | null;
  /** True if a purchase from the balance requires a one-time code. */
  otpRequired?: boolean | null;
  confirmation?: LoanConfirmation | null;
  forms?: unknown;
  actions?: Record<string, BackendAction | undefined | null> | null;
}

/** Payment methods in display order. Each key is the code of a payment method. */
export type PaymentMethodMap = Record<string, PaymentMethodOption | undefined | null>;

interface StoredAccountMethod {
  maskedAccountId?: BackendValue<string> | null;
  cardBrand?: BackendValue<string> | null;
  offerId?: string | number | null;
  tokenId?: BackendValue<string> | null;
  isNative?: boolean | null;
}

/** Stored payment method that can pay this order with one tap. */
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
  /** True if this option is preselected when the app asks how often to buy the package: once, or again and again. */
  value?: boolean | null;
  label?: string | null;
  show?: boolean | null;
}

/** Remote web component that asks for a one-time code before a purchase from the balance. */
export interface CodeComponent {
  script?: string | null;
  tagHtml?: string | null;
  slug?: string | null;
  feature?: string | null;
}

export interface OrderDetailsConfig {
  actions?: {
    /**
     * List whose first element contains all payment methods. If no method is available, the back end sends a message
     * instead.
     */
    paymentMethods?: ListOf<PaymentMethodMap> | BackendValue<string>;
    purchaseFrecuency?:
      | (BackendValue<string> & {
          description?: string | null;
          options?: { once?: FrequencyOption | null; recurrent?: FrequencyOption | null } | null;
        })
      | null;
    fullDescription?: BackendAction | null;
    changeMsisdn?: BackendAction | null;
    /** Link to a top-up, for customers whose balance is too small. */
    rechargeMessage?: BackendAction | null;
  } | null;
  oneClickPayment?: OneClickPaymentOffer | null;
  /** Folder of the images that show what the package includes. `data.include` contains their file names. */
  imagePath?: string | null;
  otpWc?: CodeComponent | null;
  /** Id of the back end's template for the message that contains the one-time code. */
  otpTemplateId?: string | null;
}

/** Details of a package or top-up, shown while the customer chooses a payment method. */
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

/** Details of a bill, shown while the customer chooses a payment method. */
export type InvoiceOrderDetails = BackendResponse<
  {
    productType?: BackendValue<string> | null;
    period?: BackendValue<string> | null;
    validity?: BackendValue<string> | null;
    accountId?: BackendValue<string> | null;
    /** Number of the account. The name of this field has only one "c", because the back end spells it so. */
    acountNumber?: BackendValue<string> | null;
    dueAmount?: BackendValue<number | string> | null;
    invoiceAmount?: BackendValue<number | string> | null;
    invoiceId?: BackendValue<string> | null;
  },
  OrderDetailsConfig
>;

// Orders, and their payment by card

export interface OrderParams {
  purchaseorderId?: string | null;
  /** Script with which the payment gateway recognises the customer's device. */
  fingerPrint?: { link?: string | null } | null;
}

/** Request that creates an order. For a bill or top-up it contains an amount and an account, for a package an offer. */
export interface PurchaseOrderRequest {
  amount?: number | string;
  accountNumber?: string;
  isPartialPayment?: boolean;
  /** Bills that the order pays together. Their sum is `amount`. */
  invoices?: PaidTogether;
  offerId?: string | number;
  /** Payment method. Some countries and methods use `paymentMethodName` instead. */
  paymentMethod?: PaymentMethodCode;
  paymentMethodName?: PaymentMethodCode;
  deviceId: string;
}

/** Form that asks whether to pay future bills automatically. */
export interface EnrollmentQuestion {
  show?: boolean | null;
  title?: string | null;
  description?: string | null;
  actions?: { enableEnrollment?: BackendAction | null; cancel?: BackendAction | null } | null;
}

/** Headings for the check, the last step before paying. They replace the app's default headings. */
export interface CheckTitles {
  orderDetailsTitle?: BackendValue<string> | null;
  paymentMethodsTitle?: BackendValue<string> | null;
}

/** Texts of the check for an order that is paid with the operator's wallet or a QR code. */
export interface OrderConfirmation extends CheckTitles {
  confirmationTitle?: BackendValue<string> | null;
  invoiceDetails?: BackendValue<string> | null;
  /** Id of the back end's template for the message that contains the one-time code. */
  otpTemplateId?: string | null;
  actions?: Record<string, BackendAction | undefined | null> | null;
}

/** Forms and messages for payments with the operator's wallet. */
export interface WalletForms {
  /** Form in which the customer types the wallet's PIN, a one-time code, or both. */
  norvoMoneyForm?: { code?: CodeField | null; otp?: BackendField | null } | null;
  /** Message for lines that have no account at the wallet. */
  infoMessage?: {
    description?: BackendValue<string> | null;
    actions?: { register?: BackendAction | null; change?: BackendAction | null } | null;
  } | null;
}
export type OrderForms = CardForms & WalletForms;

export interface PurchaseOrderConfig extends CheckTitles {
  /** Title of the page on which the customer chooses a card. */
  title?: BackendValue<string> | null;
  description?: BackendValue<string> | string | null;
  params?: OrderParams | null;
  /** Forms that the payment's steps show. They come in one record, or in a list of records with one form each. */
  forms?: OrderForms | ListOf<OrderForms>;
  confirmation?: OrderConfirmation | null;
  /** False if the line has no account at the operator's wallet, so that it can't pay this order with the wallet. */
  isValidNorvoMoneyAccount?: boolean | null;
  tokenizedCards?: ListOf<StoredCard>;
  cards?: { tokenizedCards?: ListOf<StoredCard> } | null;
  actions?: Record<string, BackendAction | undefined | null> | null;
  /** Name of the payment method, as the check shows it. */
  paymentMethod?: BackendValue<string> | null;
  /** Reason why the back end created no order, such as that the user must sign in with a password first. */
  message?: string | null;
  popupEnrollment?: EnrollmentQuestion | null;
  termsAndConditions?: TermsLine | null;
  /** Texts of the check, the last step, for an enrolment in automatic payment. */
  summary?: { title?: BackendValue<string> | null; description?: string | null; note?: string | null } | null;
}

export type PurchaseOrder = BackendResponse<Record<string, BackendValue | undefined | null>, PurchaseOrderConfig>;

/** Request that pays an order by card. Card number and security code are encrypted. */
export interface CardPaymentRequest {
  deviceId?: string;
  /** Id of a stored card. */
  tokenizedCardId?: string;
  cvv?: string;
  /** Customer's details that the back end needs to issue an electronic invoice. */
  billingData?: Partial<Record<'fullname' | 'nit' | 'address' | 'email' | 'identificationNumber', string>>;
  /** Data of a new card. */
  [field: string]: unknown;
}

// Payments that the customer confirms at a bank or wallet

/**
 * Request that creates an order for a payment at a bank or wallet. For a bill or top-up it contains an amount, for a
 * package an offer.
 */
export interface AsyncOrderRequest {
  amount?: number | string;
  isPartialPayment?: boolean;
  /** Bills that the order pays together. Their sum is `amount`. */
  invoices?: PaidTogether;
  offerId?: string | number;
  /** Payment method. Wallets use `paymentMethodName` instead. */
  paymentMethod?: PaymentMethodCode;
  paymentMethodName?: PaymentMethodCode;
  deviceId: string;
  /** Number of the wallet account that pays a bill, with its dialling prefix. */
  payerAccount?: string;
  isNative?: boolean;
}

/** Request that prepares PayPal's page for an order. */
export interface PaypalRequest {
  deviceId: string;
  billingData: Record<'fullname' | 'nit' | 'address' | 'email', string>;
}

/** Request that pays an order with the operator's wallet, with the codes that the order asks for. */
export interface WalletConfirmation {
  purchaseorderId: string;
  paymentMethodName: PaymentMethodCode;
  /** PIN of the wallet, or the code by which the wallet's own page has authorised the payment. */
  code?: string;
  /** One-time code that the customer has received. */
  verificationCode?: string;
  msisdn?: string;
  billingData?: CardPaymentRequest['billingData'];
}

export interface AsyncOrderUpdate {
  paymentMethod: PaymentMethodCode;
  deviceId?: string;
  /** Phone number or masked number of the paying account. For a stored account, the request also contains `tokenId`. */
  numberSubscription?: string;
  tokenId?: string;
  /** True if the customer pays in the bank's own app. `confirmSubscription` is true once they have done so. */
  isNative?: boolean;
  confirmSubscription?: boolean;
  amount?: number | string;
  isPartialPayment?: boolean;
  offerId?: string | number;
  /** Fields of the form in which the customer enters their account at Bancolombia, if it isn't stored yet. */
  [field: string]: unknown;
}

/** Account at a bank or wallet that the customer has stored before. */
export interface SubscribedAccount {
  /** Masked number of the paying account. Pages show its `formattedValue`, and requests contain its `value`. */
  maskedAccountId?: BackendValue<string> | null;
  tokenId?: BackendValue<string> | null;
}

/** Forms for paying with a new account at a bank or wallet, and for storing that account for later payments. */
export interface AccountForms extends Omit<BankForms, 'asyncForm'> {
  newSubscription?:
    | ({ showForm?: boolean | null } & Partial<
        Record<
          'documentType' | 'documentNumber' | 'nameSubscription' | 'email' | 'numberSubscription',
          BackendField | null
        >
      >)
    | null;
  /** Form in which the customer enters a new account at Bancolombia to pay with. */
  asyncForm?:
    | (NonNullable<BankForms['asyncForm']> & {
        rememberSubscription?: (BackendField & { defaultValue?: string | boolean | null }) | null;
        security?: { title?: string | null; description?: string | null } | null;
      })
    | null;
  signUpForm?: SignUpForm | null;
}

/** Texts and buttons of the page that waits while the customer confirms a payment at their bank or wallet. */
export interface PendingActions {
  /**
   * Button with which the customer stops waiting for their bank or wallet. The app first asks whether they are sure,
   * with the buttons in `options`.
   */
  home?:
    (BackendAction & { options?: { cancel?: BackendAction | null; continue?: BackendAction | null } | null }) | null;
  /**
   * Minutes until the app does by itself what the button `submit` does: it tells the back end that the customer has
   * accepted the payment in the bank's app.
   */
  timerDuration?: BackendValue<number | string> | null;
  title?: BackendValue<string> | null;
  description?: BackendValue<string> | null;
  submit?: BackendAction | null;
  /** Button that opens the bank's app. The button `submit` replaces it after `timerDuration` seconds. */
  redirect?: (BackendAction & { timerDuration?: number | string | null }) | null;
  animation?: { url?: string | null; class?: string | null } | null;
}

/** Fields that a bank or wallet may ask the payer to fill in. */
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
  /**
   * True if the customer has to enter the payer's data that the bank or wallet asks for. Otherwise the app sends the
   * data that the back end already knows.
   */
  showForm?: boolean | null;
  asyncForm?: Partial<Record<BankFormField, CardFormField | null>> | null;
  /** Field for the one-time code that confirms the payment. */
  otpForm?: CodeField | null;
}

/**
 * Request that stores an account at a bank or wallet, so that it can pay future bills. For a Nequi account, the app
 * sends it three times: with the phone number, with the one-time code, and to confirm.
 */
export interface SubscriptionUpdate {
  paymentMethod: PaymentMethodCode;
  deviceId: string;
  confirmSubscription: boolean;
  /**
   * Phone number of the Nequi account. `verificationCode` is the code sent to it, and `tokenId` the back end's answer
   * to the code.
   */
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
    /** Heading of the bank's form. */
    confirmationTitle?: BackendValue<string> | null;
  }
>;

// Outcome of the order

/**
 * State of an order. Any state not listed here means that the order is pending. Which of the listed states are final
 * depends on the payment flow.
 */
export type OrderState =
  'FULFILLMENT_COMPLETE' | 'PAYMENT_COMPLETE' | 'FULFILLMENT_NON_COMPLETE' | 'PAYMENT_NON_COMPLETE' | (string & {});

interface ResultText {
  title?: string | null;
  body?: string | null;
}

export interface OrderResultConfig {
  message?: ResultText | null;
  description?: ResultText | null;
  /** Status of enrolling in automatic payments: "failed" if refused, "warning" while still being checked. */
  status?: string | { stateOrder?: OrderState | null } | null;
  actions?: {
    home?: (BackendAction & { setupFavorite?: boolean | null; tabClass?: string | null }) | null;
    signout?: (BackendAction & { timerDuration?: BackendValue<number | string> | null }) | null;
    submit?: BackendAction | null;
  } | null;
  /** How many times the app asks for the state of the order, and the seconds between two requests. */
  options?: { retries?: BackendValue<number | string> | null; retryTime?: BackendValue<number | string> | null } | null;
}

export type OrderStatus = BackendResponse<
  {
    stateOrder?: BackendValue<OrderState> | null;
    transactionId?: BackendValue<string> | null;
    orderId?: BackendValue<string> | null;
    numberReference?: BackendValue<string> | null;
    numberAccess?: BackendValue<string> | null;
    /** Details of the payment that the summary lists. */
    [detail: string]: unknown;
  },
  OrderResultConfig
>;

/** Answer to the enrolment in automatic payments. The enrolment has succeeded unless `config.status` says otherwise. */
export type EnrollmentResult = BackendResponse<
  {
    invoice?: Record<string, BackendValue | undefined | null> | null;
    enrollment?:
      ({ enrollmentId?: BackendValue<string> | null } & Record<string, BackendValue | undefined | null>) | null;
  },
  OrderResultConfig
>;

// Purchases without an order, which complete at once: paid from the balance, as a loan or with the bill

export interface BalancePurchaseRequest {
  packageId: string | number;
  paymentAmount: number | string;
  paymentCurrencyId?: string;
  paymentMethodName: PaymentMethodCode;
  otpValidation?: { status: string; token: string };
  /** One-time code. Only the payment method "invoiceChargeSecurity" requires it. */
  verificationCode?: string;
}

/** Request for a top-up that is charged to the invoice. */
export interface InvoiceTopUpRequest {
  targetMsisdn: string;
  /** Amount of the top-up, exactly as the back end sent it in the order details. */
  amount: ListOf<Price> | Price | number | string;
  paymentMethodName: PaymentMethodCode;
  verificationCode?: string;
}

/** Field for a one-time code or PIN. A one-time code may expire after some minutes. */
export interface CodeField extends BackendField {
  title?: BackendValue<string> | null;
  /** Hint below the field for the one-time code or PIN. */
  description?: BackendValue<string> | null;
  timerDuration?: BackendValue<number | string> | null;
  /**
   * Text before the minutes and seconds for which the one-time code remains valid. After that time, `timerMessage`
   * replaces it.
   */
  timerLabelDuration?: BackendValue<string> | null;
  timerMessage?: BackendValue<string> | null;
}

/** Form that asks for a one-time code that the back end has sent. */
export type CodeTemplate = BackendResponse<
  unknown,
  {
    title?: BackendValue<string> | null;
    description?: BackendValue<string> | null;
    /** Fields to fill in: `code` for a one-time code, PIN or account number, `otp` for an additional one-time code. */
    forms?: { code?: CodeField | null; otp?: BackendField | null } | null;
    actions?: Record<string, BackendAction | undefined | null> | null;
  }
>;

export type BalancePurchase = BackendResponse<
  {
    /** Outcome of the purchase: `value` is true if it succeeded. Missing while the purchase is in progress. */
    result?: BackendValue<boolean> | null;
    transactionId?: string | null;
    transactionDetails?: Record<string, BackendValue | undefined | null> | null;
    paymentMethod?: BackendValue<string> | null;
    error?: unknown;
  },
  OrderResultConfig
>;

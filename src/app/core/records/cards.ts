import type { BackendAction, BackendField, BackendResponse, BackendValue } from './backend';

/** The key with which card data is encrypted before it leaves the device: the Base64 body of an RSA public key. */
export interface PublicKeyAnswer {
  body?: { publicKey?: string };
}

export interface StoredCard {
  tokenizedCardId?: BackendValue<string>;
  /** `value` tells the brand, `formattedValue` is what is shown. */
  maskedCreditCardNumber?: BackendValue<string>;
  expirationMonth?: BackendValue<string | number>;
  expirationYear?: BackendValue<string | number>;
  cardBrand?: BackendValue<string>;
  /** The card pays only with its security code. */
  extraValidationRequired?: BackendValue<boolean>;
}

export type StoredCards = BackendResponse<
  { tokenizedCards?: StoredCard[] },
  { title?: BackendValue<string>; description?: string; actions?: BackendAction[]; message?: string }
>;

export type CardFormField = BackendField & { defaultValue?: string; options?: { value: string; label: string }[] };

/** The fields that the back end wants of a new card. */
export interface NewCardForm {
  /** Its validations name the card brands that are taken. */
  numberCard?: CardFormField;
  expirationDate?: CardFormField;
  cvv?: CardFormField;
  nameCard?: CardFormField;
  /** Instalments. */
  numberQuotas?: CardFormField;
  address?: CardFormField;
  identificationType?: CardFormField;
  identificationNumber?: CardFormField;
  email?: CardFormField;
  phone?: CardFormField;
  /** Store the card for later payments. */
  rememberCard?: CardFormField;
  /** Pay the bills automatically from now on. */
  enrollMe?: CardFormField;
}

/** What the card processor's own page needs to open. */
export interface ProcessorCardForm {
  processId?: string;
  library?: string;
}

/** Data of the electronic invoice. */
export interface BillingDataForm {
  detail?: BackendValue<string>;
  fullname?: BackendField & { value?: string };
  nit?: BackendField & { value?: string };
  address?: BackendField & { value?: string };
  email?: BackendField & { value?: string };
  identificationNumber?: BackendField & { value?: string };
}

export interface CardForms {
  newCardForm?: NewCardForm;
  newBancardForm?: ProcessorCardForm;
  billingDataForm?: BillingDataForm;
}

export interface TermsLine {
  show?: boolean;
  prefix?: string;
  label?: string;
}

/**
 * The form for storing a card without an order. The fields stand directly in `forms`;
 * for a new payment subscription they stand in its `newCardForm`.
 */
export type NewCardFormAnswer = BackendResponse<
  unknown,
  {
    forms?: NewCardForm & CardForms;
    actions?: Record<string, BackendAction | undefined>;
    termsAndConditions?: TermsLine;
  }
>;

/** Card number and code are encrypted. */
export interface AddCardRequest {
  deviceId: string;
  accountNumber?: string;
  creditCardDetails: {
    expirationYear: string;
    expirationMonth: string;
    cvv?: string;
    cardType?: string;
    creditCardNumber: string;
    documentId?: string | null;
    documentType?: string | null;
  };
  billToAddress: { name: string | null; street: string | null };
}

export interface AddCardAnswer {
  data?: { tokenizedCard?: BackendValue<string> };
}

/** An answer with `data` means that the card is gone. */
export type DeleteCardAnswer = BackendResponse<unknown, { message?: string }>;

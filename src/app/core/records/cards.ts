import type { BackendAction, BackendField, BackendResponse, BackendValue, ListOf } from './backend';

/** The key with which card data is encrypted before it leaves the device: the Base64 body of an RSA public key. */
export interface PublicKeyAnswer {
  body?: { publicKey?: string | null } | null;
}

export interface StoredCard {
  tokenizedCardId?: BackendValue<string> | null;
  /** `value` tells the brand, `formattedValue` is what is shown. */
  maskedCreditCardNumber?: BackendValue<string> | null;
  expirationMonth?: BackendValue<string | number> | null;
  expirationYear?: BackendValue<string | number> | null;
  cardBrand?: BackendValue<string> | null;
  /** The card pays only with its security code. */
  extraValidationRequired?: BackendValue<boolean> | null;
}

export type StoredCards = BackendResponse<
  { tokenizedCards?: ListOf<StoredCard> },
  {
    title?: BackendValue<string> | null;
    description?: string | null;
    actions?: ListOf<BackendAction>;
    message?: string | null;
  }
>;

export type CardFormField = BackendField & {
  defaultValue?: string | boolean | null;
  options?: ListOf<{ value?: string | null; label?: string | null }>;
};

/** The fields that the back end wants of a new card. */
export interface NewCardForm {
  /** Its validations name the card brands that are taken. */
  numberCard?: CardFormField | null;
  expirationDate?: CardFormField | null;
  cvv?: CardFormField | null;
  nameCard?: CardFormField | null;
  /** Instalments. */
  numberQuotas?: CardFormField | null;
  address?: CardFormField | null;
  identificationType?: CardFormField | null;
  identificationNumber?: CardFormField | null;
  email?: CardFormField | null;
  phone?: CardFormField | null;
  /** Store the card for later payments. */
  rememberCard?: CardFormField | null;
  /** Pay the bills automatically from now on. */
  enrollMe?: CardFormField | null;
}

/** What the card processor's own page needs to open. */
export interface ProcessorCardForm {
  processId?: string | null;
  library?: string | null;
}

/** Data of the electronic invoice. */
export interface BillingDataForm {
  detail?: BackendValue<string> | null;
  fullname?: (BackendField & { value?: string | null }) | null;
  nit?: (BackendField & { value?: string | null }) | null;
  address?: (BackendField & { value?: string | null }) | null;
  email?: (BackendField & { value?: string | null }) | null;
  identificationNumber?: (BackendField & { value?: string | null }) | null;
}

export interface CardForms {
  newCardForm?: NewCardForm | null;
  newBancardForm?: ProcessorCardForm | null;
  billingDataForm?: BillingDataForm | null;
}

/** Whether an account is to be kept, and the password which that takes from who has none. */
export interface SignUpForm {
  showForm?: boolean | null;
  title?:
    | (BackendValue & {
        options?:
          (Partial<Record<'yes' | 'no' | 'default', BackendValue<string> | null>> & { show?: boolean | null }) | null;
      })
    | null;
  information?: BackendValue | null;
  password?: BackendField | null;
}

export interface TermsLine {
  show?: boolean | null;
  prefix?: string | null;
  label?: string | null;
  suffix?: string | null;
  /** Where they stand, if not among the app's own. */
  externalUrl?: string | null;
}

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
  data?: { tokenizedCard?: BackendValue<string> | null } | null;
}

/** An answer with `data` means that the card is gone. */
export type DeleteCardAnswer = BackendResponse<unknown, { message?: string | null }>;

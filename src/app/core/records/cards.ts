import type { BackendAction, BackendField, BackendResponse, BackendValue, ListOf } from './backend';

/** Key that encrypts card data before they leave the device: the Base64 body of an RSA public key. */
export interface PublicKeyAnswer {
  body?: { publicKey?: string | null } | null;
}

export interface StoredCard {
  tokenizedCardId?: BackendValue<string> | null;
  /**
   * Masked card number. The app shows `formattedValue`, and recognises the card's brand by the first digits in `value`.
   */
  maskedCreditCardNumber?: BackendValue<string> | null;
  expirationMonth?: BackendValue<string | number> | null;
  expirationYear?: BackendValue<string | number> | null;
  cardBrand?: BackendValue<string> | null;
  /** True if each payment with the card requires its security code. */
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

/** Form fields for a new card. */
export interface NewCardForm {
  /** Card number. The field's `validations` list the accepted brands. */
  numberCard?: CardFormField | null;
  expirationDate?: CardFormField | null;
  cvv?: CardFormField | null;
  nameCard?: CardFormField | null;
  /** List from which the customer chooses the number of instalments. */
  numberQuotas?: CardFormField | null;
  address?: CardFormField | null;
  identificationType?: CardFormField | null;
  identificationNumber?: CardFormField | null;
  email?: CardFormField | null;
  phone?: CardFormField | null;
  /** Checkbox that stores the card for later payments. */
  rememberCard?: CardFormField | null;
  /** Checkbox that has future bills paid automatically. */
  enrollMe?: CardFormField | null;
}

/** Data that the card processor's own form needs to open. */
export interface ProcessorCardForm {
  processId?: string | null;
  library?: string | null;
}

/** Form fields for the customer's details on the electronic invoice. */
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

/**
 * Form that asks, in a session without a password, whether to store the payment method, and for the new password that
 * this requires.
 */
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
  /**
   * Address of an outside page with the terms of the bank or wallet that pays. If it is missing, the operator's own
   * terms apply.
   */
  externalUrl?: string | null;
}

/** Request that stores a card. Card number and security code are encrypted. */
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

/** Answer to a request that deletes a card. If the answer contains `data`, the card has been deleted. */
export type DeleteCardAnswer = BackendResponse<unknown, { message?: string | null }>;

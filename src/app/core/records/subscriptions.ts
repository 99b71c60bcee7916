import type { BackendAction, BackendResponse, BackendValue, ListOf } from './backend';
import type { PaymentMethodMap } from './orders';

/**
 * Payment method that the customer has stored to pay the bills of an account: a card, or an account at a bank or
 * wallet.
 */
export interface SubscriptionAccount {
  /**
   * Masked card number. The app shows `formattedValue`, and recognises the card's brand by the first digits in `value`.
   */
  maskedCreditCardNumber?: BackendValue<string> | null;
  maskedAccountId?: BackendValue<string> | null;
  expirationMonth?: BackendValue<string | number> | null;
  expirationYear?: BackendValue<string | number> | null;
  cardLabel?: BackendValue<string> | null;
  /**
   * Brand of the card, bank or wallet. If there is no card number, the app shows this field's `formattedValue`, and
   * chooses the icon by this field's `value`.
   */
  cardBrand?: BackendValue<string> | null;
  /** Id of a card. Accounts at a bank or wallet have `tokenId` instead. */
  tokenizedCardId?: BackendValue<string> | null;
  tokenId?: BackendValue<string> | null;
}

export type PaymentSubscriptionsResponse = BackendResponse<
  {
    /**
     * Set if the customer has stored no payment method. If the value is "hide", the widget that lists the stored
     * payment methods disappears. Other values have no effect.
     */
    noData?: BackendValue<string> | null;
    subscriptionAccounts?: ListOf<SubscriptionAccount>;
  },
  {
    title?: BackendValue<string> | null;
    description?: string | null;
    actions?: { add?: BackendAction | null } | null;
    paymentMethodsTitle?: { label?: string | null; description?: string | null } | null;
    allowedPaymentMethods?: ListOf<PaymentMethodMap>;
    deleteConfirmation?: {
      title?: string | null;
      description?: string | null;
      options?: Partial<Record<'cancel' | 'confirm', BackendValue | null>> | null;
    } | null;
  }
>;

export type DeleteSubscriptionAnswer = BackendResponse<unknown, { message?: string | null }>;

import type { BackendAction, BackendResponse, BackendValue, ListOf } from './backend';
import type { PaymentMethodMap } from './orders';

/** What the customer stored to pay the bills of an account with: a card, or an account at a bank or wallet. */
export interface SubscriptionAccount {
  /** `value` tells the brand, `formattedValue` is what is shown. */
  maskedCreditCardNumber?: BackendValue<string> | null;
  maskedAccountId?: BackendValue<string> | null;
  expirationMonth?: BackendValue<string | number> | null;
  expirationYear?: BackendValue<string | number> | null;
  cardLabel?: BackendValue<string> | null;
  /** `value` names the icon of what has no card number. */
  cardBrand?: BackendValue<string> | null;
  /** Cards have the first, accounts the second. */
  tokenizedCardId?: BackendValue<string> | null;
  tokenId?: BackendValue<string> | null;
}

export type PaymentSubscriptionsResponse = BackendResponse<
  {
    /** "hide" takes the list away. */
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

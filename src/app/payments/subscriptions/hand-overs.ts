import type { PaymentMethodCode } from '@core/names/payments';
import type { PaymentSubscriptionsResponse } from '@core/records/subscriptions';
import { HandOver } from '@core/ui/navigator.service';

/** Data for the page that stores a new card. */
export const addCardHandOver = new HandOver<{
  /** Whether the card will pay the bills of the account. */
  addSubscriptionFlow: boolean;
}>();

/** Data for the page on which the user chooses what will pay the bills of the account. */
export const subscriptionChoiceHandOver = new HandOver<{
  subscriptionsData: PaymentSubscriptionsResponse;
  /** Payment method that a deep link has named. The page chooses it at once. */
  selectedPaymentMethodName?: PaymentMethodCode;
}>();

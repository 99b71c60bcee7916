import type { PaymentMethodCode } from '@core/names/payments';
import type { PaymentSubscriptionsResponse } from '@core/records/subscriptions';
import { HandOver } from '@core/ui/navigator.service';

/** Passed to the page that stores a new card. */
export const addCardHandOver = new HandOver<{
  /** True if the card will pay the bills of the account. */
  addSubscriptionFlow: boolean;
}>();

/** Passed to the page on which the user chooses what will pay the bills of the account. */
export const subscriptionChoiceHandOver = new HandOver<{
  subscriptionsData: PaymentSubscriptionsResponse;
  /** Method that a deep link has named. The page chooses it at once. */
  selectedPaymentMethodName?: PaymentMethodCode;
}>();

import type { PaymentMethodCode } from '@core/names/payments';
import type { PaymentSubscriptionsResponse } from '@core/records/subscriptions';
import { HandOver } from '@core/ui/navigator.service';

/** To the page that stores a new card. */
export const addCardHandOver = new HandOver<{
  /** It is to pay the bills of the account. */
  addSubscriptionFlow: boolean;
}>();

/** To the choice of what is to pay the bills. */
export const subscriptionChoiceHandOver = new HandOver<{
  subscriptionsData: PaymentSubscriptionsResponse;
  /** A link from outside named it: it is chosen at once. */
  selectedPaymentMethodName?: PaymentMethodCode;
}>();

import type { PaymentMethodCode } from '../names/payments';
import type { BackendValue } from '../records/backend';

interface SubscriptionsAnswer {
  data?: { subscriptionAccounts?: { cardBrand?: BackendValue }[] };
}

/** How many of the user's subscribed methods are accounts of that bank; nothing without a list. */
export function getWompiSubscriptionCount(answer: SubscriptionsAnswer | undefined): number | undefined {
  const accounts = answer?.data?.subscriptionAccounts;
  return accounts?.filter(({ cardBrand }) => cardBrand?.formattedValue === 'BANCOLOMBIA').length;
}

export function getSubscriptionIcon(method: PaymentMethodCode): string {
  const folder = method === 'creditCard' || method === 'bancard' ? 'bancard' : 'bill-pay-icons';
  return `/assets/${folder}/${method}.png`;
}

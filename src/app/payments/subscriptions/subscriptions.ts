import { listOf } from '@core/format/values';
import type { OfferedMethod } from '@core/payment/payment';
import { paymentMethodCodes } from '@core/names/payments';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { PaymentSubscriptionsResponse, SubscriptionAccount } from '@core/records/subscriptions';
import { CreditCardInfoPipe } from '@shared/cards/credit-card-info.pipe';
import { cardNumberOf } from '../card-step/card-step-rules';

const subscribable = paymentMethodCodes
  .filter((code) => factsOfMethod(code).subscribes)
  .map((code) => code.toLowerCase());

export const accountsOf = (answer: PaymentSubscriptionsResponse | undefined): SubscriptionAccount[] =>
  listOf(answer?.data?.subscriptionAccounts);

/** Returns the payment methods that the user can store to pay the bills, in the order of the back end. */
export function getAllowedPaymentSubscriptionsMethods(
  answer: PaymentSubscriptionsResponse | undefined,
): OfferedMethod[] {
  const [methods] = listOf(answer?.config?.allowedPaymentMethods);
  return Object.entries(methods ?? {}).flatMap(([key, method]) => {
    const name = method?.paymentMethodName;
    return method?.show && name && subscribable.includes(key.toLowerCase())
      ? [{ ...method, paymentMethodName: name }]
      : [];
  });
}

/**
 * Returns the number of stored Bancolombia accounts. The app compares it before and after a visit to the bank's page,
 * because that page doesn't report whether an account was added.
 */
export const getWompiSubscriptionCount = (answer: PaymentSubscriptionsResponse | undefined): number =>
  accountsOf(answer).filter(({ cardBrand }) => cardBrand?.formattedValue === 'BANCOLOMBIA').length;

export function getSubscriptionIcon(method: string | null | undefined): string {
  const folder = method === 'creditCard' || method === 'bancard' ? 'bancard' : 'bill-pay-icons';
  return `/assets/${folder}/${method || 'creditCard'}.png`;
}

export function iconOf({ maskedCreditCardNumber, cardBrand }: SubscriptionAccount): string | undefined {
  const number = maskedCreditCardNumber?.value;
  return number ? new CreditCardInfoPipe().transform(number, 'image') : getSubscriptionIcon(cardBrand?.value);
}

/** Returns the name of the brand of a stored card, or of the bank of a stored account. */
export function brandOf({ maskedCreditCardNumber, cardBrand }: SubscriptionAccount): string | null | undefined {
  const number = maskedCreditCardNumber?.value;
  return number ? new CreditCardInfoPipe().transform(number, 'name') : cardBrand?.formattedValue;
}

export const nameOf = (account: SubscriptionAccount): string =>
  account.maskedAccountId?.formattedValue || cardNumberOf(account);

export const idOf = ({ tokenizedCardId, tokenId }: SubscriptionAccount): string =>
  tokenizedCardId?.value || tokenId?.value || '';

import { UnusableAnswer } from '@core/api/verdict';
import type { PaymentMethodCode } from '@core/names/payments';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { BackendValue } from '@core/records/backend';
import type { AsyncOrderAnswer } from '@core/records/orders';

/**
 * Returns the bank's or wallet's page on which the customer pays the order. Throws if the payment method needs such a
 * page but the back end's answer contains none, because the order can't be paid then.
 */
export function outsidePageOf({ data }: AsyncOrderAnswer, method: PaymentMethodCode): BackendValue<string> | undefined {
  const page = data?.redirectUrl;
  if (page?.value) return page;
  if (factsOfMethod(method).place !== 'page') return undefined;
  throw new UnusableAnswer('No page to pay on');
}

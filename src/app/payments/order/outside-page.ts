import { UnusableAnswer } from '@core/api/verdict';
import type { PaymentMethodCode } from '@core/names/payments';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { BackendValue } from '@core/records/backend';
import type { AsyncOrderAnswer } from '@core/records/orders';

/**
 * Returns the outside page on which the order is paid. Throws if the method needs a page and the answer has none:
 * nobody could pay the order.
 */
export function outsidePageOf({ data }: AsyncOrderAnswer, method: PaymentMethodCode): BackendValue<string> | undefined {
  const page = data?.redirectUrl;
  if (page?.value) return page;
  if (factsOfMethod(method).place !== 'page') return undefined;
  throw new UnusableAnswer('No page to pay on');
}

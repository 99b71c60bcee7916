import type { CountryCode } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import type { PollPlan } from '../order/order-poll';

const askedOnce: readonly (PaymentMethodCode | undefined)[] = ['Async_Yappy', 'Async_Paypal'];

/**
 * How often the status of a payment made elsewhere is asked for. Where one question has to do, it closes no order that
 * the bank may still settle; the customer's own press does, and so does Yappy's.
 */
export function statusPlan(
  method: PaymentMethodCode | undefined,
  country: CountryCode,
  isPressed: boolean,
): Pick<PollPlan, 'checks' | 'settles'> {
  if (isPressed) return { checks: 1 };
  const isOnce = askedOnce.includes(method) || (country === 'CO' && method !== 'Async_Daviplata');
  return isOnce ? { checks: 1, settles: method === 'Async_Yappy' } : {};
}

import { type CountryCode, countryRules } from '@core/names/countries';
import type { PollPlan } from '../order/order-poll';

/**
 * Number of questions about a payment that was made elsewhere, unless the first answer sets it. A plan with a single
 * question doesn't close an order that the bank may still decide, except for Yappy. The customer's own press may close
 * it.
 */
const plans = {
  once: { checks: 1, settles: false },
  settling: { checks: 1 },
  repeated: {},
} as const satisfies Record<string, Pick<PollPlan, 'checks' | 'settles'>>;

export const statusPlan = (
  status: keyof typeof plans | 'usual',
  country: CountryCode,
): Pick<PollPlan, 'checks' | 'settles'> =>
  plans[status === 'usual' ? countryRules[country].orders.statusAsked : status];

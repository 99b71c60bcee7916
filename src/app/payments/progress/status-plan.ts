import { type CountryCode, countryRules } from '@core/names/countries';
import type { PollPlan } from '../order/order-poll';

/**
 * Ways to ask for the state of a payment that was made outside the app. `once` asks a single time without closing the
 * order, because the bank may still decide it. `settling` asks a single time and closes the order. `repeated` asks
 * several times, and only the last request closes the order.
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

import { type CountryCode, countryRules } from '@core/names/countries';
import type { PollPlan } from '../order/order-poll';

/**
 * How often the status of a payment made elsewhere is asked for, unless the first answer tells. Where one question has
 * to do, it closes no order that the bank may still settle; the customer's own press does, and so does Yappy's.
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

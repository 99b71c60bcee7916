import { getAmountNumber } from '@core/format/amounts';
import type { RechargeAmounts } from '@core/records/offers';

type OtherAmount = NonNullable<
  NonNullable<NonNullable<NonNullable<RechargeAmounts['config']>['form']>['rechargeDetail']>['otherAmount']
>;
export type AmountRules = NonNullable<OtherAmount['validations']>;

/** A limit that the back end doesn't give, or an amount that isn't required, is not checked. */
export function isWithinLimits(text: string, { required, min, max }: AmountRules = {}): boolean {
  const amount = Number(text);
  return required === false || !(amount < (getAmountNumber(min) ?? 0) || amount > (getAmountNumber(max) ?? Infinity));
}

/** Money below one unit can't be topped up, whatever the limits say. */
export function canBePaid(text: string, rules?: AmountRules): boolean {
  return Number.parseInt(text, 10) > 0 && isWithinLimits(text, rules);
}

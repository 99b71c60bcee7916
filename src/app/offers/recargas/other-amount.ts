import { type Money, numberIn } from '@core/format/money';
import type { RechargeAmounts } from '@core/records/offers';

type OtherAmount = NonNullable<
  NonNullable<NonNullable<NonNullable<RechargeAmounts['config']>['form']>['rechargeDetail']>['otherAmount']
>;
export type AmountRules = NonNullable<OtherAmount['validations']>;

/** A limit that the back end doesn't give, or an amount that isn't required, is not checked. */
export function isWithinLimits(text: string, money: Money, { required, min, max }: AmountRules = {}): boolean {
  const amount = Number(text);
  const [least, most] = [numberIn(min, money) ?? 0, numberIn(max, money) ?? Infinity];
  return required === false || !(amount < least || amount > most);
}

/** Money below one unit can't be topped up, whatever the limits say. */
export function canBePaid(text: string, money: Money, rules?: AmountRules): boolean {
  return Number.parseInt(text, 10) > 0 && isWithinLimits(text, money, rules);
}

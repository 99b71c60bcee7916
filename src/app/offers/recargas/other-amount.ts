import { type Money, numberIn } from '@core/format/money';
import type { RechargeAmounts } from '@core/records/offers';

type OtherAmount = NonNullable<
  NonNullable<NonNullable<NonNullable<RechargeAmounts['config']>['form']>['rechargeDetail']>['otherAmount']
>;
export type AmountRules = NonNullable<OtherAmount['validations']>;

/**
 * Checks an amount against the limits that the back end sends. A missing limit isn't checked. If the amount isn't
 * required, no limit is checked.
 */
export function isWithinLimits(text: string, money: Money, { required, min, max }: AmountRules = {}): boolean {
  const amount = Number(text);
  const [least, most] = [numberIn(min, money) ?? 0, numberIn(max, money) ?? Infinity];
  return required === false || !(amount < least || amount > most);
}

/** Tells whether an amount can be topped up: it must be within the limits, and at least one whole unit of money. */
export function canBePaid(text: string, money: Money, rules?: AmountRules): boolean {
  return Number.parseInt(text, 10) > 0 && isWithinLimits(text, money, rules);
}

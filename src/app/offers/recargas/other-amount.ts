import { getAmountNumber } from '@core/format/amounts';
import type { RechargeAmounts } from '@core/records/offers';

type OtherAmount = NonNullable<
  NonNullable<NonNullable<NonNullable<RechargeAmounts['config']>['form']>['rechargeDetail']>['otherAmount']
>;
export type AmountRules = NonNullable<OtherAmount['validations']>;

/**
 * What is left of an amount while it is typed: digits, and a point where the country's money has decimals. What
 * doesn't belong is dropped at its place; dropping a point alone would make 1050 of 10.50.
 */
export function typedAmount(text: string, { decimals }: AmountRules = {}): string {
  const places = Number(decimals) || 0;
  const [whole, ...rest] = text
    .replace(',', '.')
    .replace(/(?!^-)[^\d.]/g, '')
    .split('.');
  const plain = whole.replace(/^0+(?=\d)/, '');
  return places && rest.length ? `${plain}.${rest.join('').slice(0, places)}` : plain;
}

/** A limit that the back end doesn't give, or an amount that isn't required, is not checked. */
export function isWithinLimits(text: string, { required, min, max }: AmountRules = {}): boolean {
  const amount = Number(text);
  return required === false || !(amount < (getAmountNumber(min) ?? 0) || amount > (getAmountNumber(max) ?? Infinity));
}

/** Money below one unit can't be topped up, whatever the limits say. */
export function canBePaid(text: string, rules?: AmountRules): boolean {
  return Number.parseInt(text, 10) > 0 && isWithinLimits(text, rules);
}

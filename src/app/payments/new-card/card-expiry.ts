import type { ValidatorFn } from '@angular/forms';
import { getExpiryYear } from '@core/format/cards';
import { digitsOf } from '@shared/forms/typed-digits';

const separator = ' / ';

/**
 * "12 / 27" while it is typed. `before` is what stood there: whoever deletes the separator means the digit before it,
 * which would bring the separator back. A year of four digits ends as two.
 */
export function formatExpiry(text: string, before = ''): string {
  const typed = digitsOf(text);
  if (before.endsWith(separator) && text === before.slice(0, -1)) return typed.slice(0, -1);
  const isOneDigitMonth = /^([2-9]|1\/)/.test(text);
  const digits = isOneDigitMonth ? `0${typed}` : typed;
  if (digits.length < 2) return digits;
  const year = digits.slice(2, 6);
  const isLongYear = year.startsWith('20');
  return digits.slice(0, 2) + separator + (!isLongYear ? year.slice(0, 2) : year.length === 4 ? year.slice(2) : year);
}

/** Month, and year of four digits; empty texts when none was typed. */
export function expiryOf(text: string | null): { month: string; year: string } {
  const [month = '', year = ''] = (text ?? '').split('/').map((part) => part.trim());
  return { month, year: getExpiryYear(year) };
}

/** A card is valid to the end of its month. */
export function isExpired(month: number, year: number, now = new Date()): boolean {
  return new Date(year, month, 1) <= now;
}

export const expiryValidator: ValidatorFn = ({ value }) => {
  const { month, year } = expiryOf(value);
  const isMonth = Number(month) >= 1 && Number(month) <= 12;
  return isMonth && year.length === 4 && !isExpired(Number(month), Number(year)) ? null : { expDate: true };
};

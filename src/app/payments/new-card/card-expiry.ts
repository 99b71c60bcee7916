import type { ValidatorFn } from '@angular/forms';
import { getExpiryYear } from '@core/format/cards';
import { digitsOf } from '@shared/forms/typed-digits';

const separator = ' / ';

/**
 * Formats an expiry date while the user types it, as in "12 / 27". `before` is the previous text of the field. If the
 * user deletes the end of the separator, the digit before it is deleted instead: otherwise the separator would come
 * back at once. A year of four digits is shortened to two.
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

/** Returns the month and the four-digit year of a typed date. Both are empty if nothing was typed. */
export function expiryOf(text: string | null): { month: string; year: string } {
  const [month = '', year = ''] = (text ?? '').split('/').map((part) => part.trim());
  return { month, year: getExpiryYear(year) };
}

/** Whether a card has expired. Cards are valid until the end of their last month. */
export function isExpired(month: number, year: number, now = new Date()): boolean {
  return new Date(year, month, 1) <= now;
}

export const expiryValidator: ValidatorFn = ({ value }) => {
  const { month, year } = expiryOf(value);
  const isMonth = Number(month) >= 1 && Number(month) <= 12;
  return isMonth && year.length === 4 && !isExpired(Number(month), Number(year)) ? null : { expDate: true };
};

import type { ValidatorFn } from '@angular/forms';
import { digitsOf } from '@shared/forms/typed-digits';

/**
 * Inserts the slashes into a date: "15031980" becomes "15/03/1980". Accepts incomplete dates, so that it can run while
 * the user types.
 */
export function formatDate(text: string): string {
  const digits = digitsOf(text).slice(0, 8);
  return [digits.slice(0, 2), digits.slice(2, 4), digits.slice(4)].filter(Boolean).join('/');
}

/** Returns local midnight of a typed date. Undefined if the date doesn't exist, such as 31/02. */
export function dateOf(text: string): Date | undefined {
  const [, day, month, year] = /^(\d\d)\/(\d\d)\/(\d{4})$/.exec(text) ?? [];
  const date = new Date(Number(year), Number(month) - 1, Number(day));
  const isReal = date.getFullYear() === Number(year) && date.getMonth() === Number(month) - 1;
  return isReal && date.getDate() === Number(day) ? date : undefined;
}

/** Returns a typed date in the form for the back end: "1980-03-15". */
export const isoDateOf = (text: string): string => text.split('/').reverse().join('-');

export const dateValidator: ValidatorFn = ({ value }) => (!value || dateOf(value) ? null : { incorrect: true });

export const pastDateValidator: ValidatorFn = ({ value }) =>
  !value || (dateOf(value)?.getTime() ?? Infinity) < Date.now() ? null : { incorrect: true };

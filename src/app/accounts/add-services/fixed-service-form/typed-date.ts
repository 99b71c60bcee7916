import type { ValidatorFn } from '@angular/forms';
import { digitsOf } from '@shared/forms/typed-digits';

/** "15031980" as "15/03/1980", while it is typed, too. */
export function formatDate(text: string): string {
  const digits = digitsOf(text).slice(0, 8);
  return [digits.slice(0, 2), digits.slice(2, 4), digits.slice(4)].filter(Boolean).join('/');
}

/** Local midnight of a date as typed; nothing for one that no calendar has, such as 31/02. */
export function dateOf(text: string): Date | undefined {
  const [, day, month, year] = /^(\d\d)\/(\d\d)\/(\d{4})$/.exec(text) ?? [];
  const date = new Date(Number(year), Number(month) - 1, Number(day));
  const isReal = date.getFullYear() === Number(year) && date.getMonth() === Number(month) - 1;
  return isReal && date.getDate() === Number(day) ? date : undefined;
}

/** As the back end takes it: "1980-03-15". */
export const isoDateOf = (text: string): string => text.split('/').reverse().join('-');

export const dateValidator: ValidatorFn = ({ value }) => (!value || dateOf(value) ? null : { incorrect: true });

export const pastDateValidator: ValidatorFn = ({ value }) =>
  !value || (dateOf(value)?.getTime() ?? Infinity) < Date.now() ? null : { incorrect: true };

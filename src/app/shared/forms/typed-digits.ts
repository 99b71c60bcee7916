import { withPlainDigits } from '@core/format/digits';

/** Returns the digits of a typed or pasted text. */
export const digitsOf = (text: string | null | undefined): string => withPlainDigits(text ?? '').replace(/\D/g, '');

/**
 * Returns a function that formats the text of a field for digits, such as a security code: it removes all other
 * characters, and the digits beyond `length`.
 */
export const upTo =
  (length: number) =>
  (text: string): string =>
    digitsOf(text).slice(0, length);

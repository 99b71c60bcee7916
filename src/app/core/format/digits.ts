/**
 * Converts the digits of a typed or pasted text to "0" to "9", because some keyboards write Arabic, Persian or
 * full-width digits.
 */
export const withPlainDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06F0-\u06F9\uFF10-\uFF19]/g, (digit) => String(digit.charCodeAt(0) & 15));

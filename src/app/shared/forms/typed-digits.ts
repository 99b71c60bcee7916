/** Returns the digits of a typed or pasted text, including full-width digits, which some keyboards write. */
export const digitsOf = (text: string | null | undefined): string => (text ?? '').normalize('NFKC').replace(/\D/g, '');

/**
 * Returns a function that formats the text of a field for digits, such as a security code: it removes all other
 * characters, and the digits beyond `length`.
 */
export const upTo =
  (length: number) =>
  (text: string): string =>
    digitsOf(text).slice(0, length);

/** Returns the digits of a typed or pasted text, including full-width digits, which some keyboards write. */
export const digitsOf = (text: string | null | undefined): string => (text ?? '').normalize('NFKC').replace(/\D/g, '');

/** Returns a format for fields with a few digits, such as a security code. */
export const upTo =
  (length: number) =>
  (text: string): string =>
    digitsOf(text).slice(0, length);

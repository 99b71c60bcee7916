/** The digits of what was typed or pasted; keyboards of some languages write them full-width. */
export const digitsOf = (text: string | null | undefined): string => (text ?? '').normalize('NFKC').replace(/\D/g, '');

/** For fields with a few digits, such as a security code. */
export const upTo =
  (length: number) =>
  (text: string): string =>
    digitsOf(text).slice(0, length);

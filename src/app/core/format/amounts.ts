/**
 * Returns an amount without its currency: "25.50" for "Bs. 25.50". If the number contains several points, they separate
 * thousands and are removed: "1.234.567" becomes "1234567".
 */
export function getAmountFromCurrency(amount: number): number;
export function getAmountFromCurrency(amount: string): string;
export function getAmountFromCurrency(amount: number | string): number | string;
export function getAmountFromCurrency(amount: number | string): number | string {
  if (typeof amount === 'number') return amount;
  const digits = amount.replace(/\p{L}\/?\./gu, '').replace(/[^\d.,-]/g, '');
  return digits.split('.').length > 2 ? digits.replaceAll('.', '') : digits;
}

/**
 * Reads an amount from a number or text. Returns null for an empty value, the number 0, or a text without an amount.
 */
export function getAmountNumber(amount: number | string | null | undefined): number | null {
  if (!amount) return null;
  if (typeof amount === 'number') return amount;
  const text = getAmountFromCurrency(amount);
  // Amounts never have three decimals, so a point or comma before three digits separates thousands.
  const plain = /^-?0?[.,]/.test(text) ? text : text.replace(/[.,](?=\d{3}(?:[.,]|$))/g, '');
  const value = Number.parseFloat(plain.replace(',', '.'));
  return Number.isNaN(value) ? null : value;
}

import type { ValidatorFn } from '@angular/forms';

/** Accepts a Guatemalan tax number: digits, a dash and a check character, or "CF" for a final consumer. */
export const nitValidator: ValidatorFn = ({ value }) => (isNit(String(value ?? '')) ? null : { nit: true });

function isNit(text: string): boolean {
  // An empty text is valid: a separate validator checks required fields.
  if (!text.trim() || /^cf$/i.test(text)) return true;
  const [, digits, check] = /^(\d+)-(.*)$/s.exec(text) ?? [];
  if (!digits || Number(digits) === 0) return false;
  const sum = [...digits].reduce((total, digit, index) => total + Number(digit) * (digits.length + 1 - index), 0);
  const expected = (11 - (sum % 11)) % 11;
  return expected === 10 ? /^k$/i.test(check) : check.trim() === String(expected);
}

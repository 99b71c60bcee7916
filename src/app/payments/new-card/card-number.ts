import type { ValidatorFn } from '@angular/forms';
import { type CardBrand, cardBrandOf } from '@shared/cards/card-brand';
import { digitsOf } from '@shared/forms/typed-digits';

interface Shape {
  lengths: readonly number[];
  /** Sizes of the groups in which the digits are printed on the card. By default, each group has four digits. */
  groups?: readonly number[];
}

const shapes: Record<CardBrand, Shape> = {
  maestro: { lengths: [12, 13, 14, 15, 16, 17, 18, 19] },
  forbrugsforeningen: { lengths: [16] },
  dankort: { lengths: [16] },
  visa: { lengths: [13, 16, 19] },
  mastercard: { lengths: [16] },
  amex: { lengths: [15], groups: [4, 6, 5] },
  dinersclub: { lengths: [14], groups: [4, 6, 4] },
  discover: { lengths: [16] },
  unionpay: { lengths: [16, 17, 18, 19] },
  jcb: { lengths: [16, 19] },
};

/**
 * Groups the digits as they are printed on the card: "4111 1111 1111 1111". Digits beyond the longest number of the
 * brand are left out.
 */
export function formatCardNumber(text: string): string {
  const digits = digitsOf(text);
  const brand = cardBrandOf(digits);
  if (!brand) return digits;
  const { lengths, groups = [4, 4, 4, 4, 4] } = shapes[brand];
  const shown = digits.slice(0, Math.max(...lengths));
  let start = 0;
  return groups
    .map((length) => shown.slice(start, (start += length)))
    .filter(Boolean)
    .join(' ');
}

export const cardNumberValidator: ValidatorFn = ({ value }) => {
  const digits = digitsOf(value);
  const brand = cardBrandOf(digits);
  const hasLength = brand !== undefined && shapes[brand].lengths.includes(digits.length);
  // UnionPay is the only brand whose numbers have no check digit.
  return hasLength && (brand === 'unionpay' || passesLuhn(digits)) ? null : { ccNumber: true };
};

/** Accepts card numbers of the given brands only. */
export function acceptedBrandValidator(words: readonly string[]): ValidatorFn {
  const accepted = words.map((word) => word.toLowerCase());
  return ({ value }) => (!value || accepted.includes(cardBrandOf(value) ?? '') ? null : { incorrect: true });
}

/**
 * Checks the length of a security code, which depends on the card number. `numberControl` is the name of the control
 * with that number in the same form.
 */
export function securityCodeValidator(numberControl: string): ValidatorFn {
  return ({ value, parent }) => {
    const length = cardBrandOf(parent?.get(numberControl)?.value ?? '') === 'amex' ? 4 : 3;
    return String(value ?? '').length === length ? null : { codeLength: length };
  };
}

function passesLuhn(digits: string): boolean {
  const sum = [...digits].reverse().reduce((total, digit, place) => {
    const weighted = Number(digit) * (place % 2 ? 2 : 1);
    return total + (weighted > 9 ? weighted - 9 : weighted);
  }, 0);
  return sum % 10 === 0;
}

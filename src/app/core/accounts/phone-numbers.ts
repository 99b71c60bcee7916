import { withPlainDigits } from '../format/digits';
import { type CountryCode, DiallingCode, countryRules } from '../names/countries';

/**
 * Tells by its length whether a number is a national one, without the dialling prefix of its country. The first digits
 * can't tell this, because some national numbers begin with the same digits as the prefix.
 */
function isNational(number: string, country: CountryCode): boolean {
  const [min, max] = countryRules[country].phoneLength;
  return /^\d+$/.test(number) && number.length >= min && number.length <= max;
}

/** Returns a phone number without its dialling prefix. National numbers and ids are returned unchanged. */
export function withoutDiallingCode(number: string, country: CountryCode): string {
  const digits = number.replace(/^\+/, '');
  const prefix = DiallingCode[country];
  const rest = digits.slice(prefix.length);
  return digits.startsWith(prefix) && isNational(rest, country) ? rest : number;
}

/** Returns a phone number with its dialling prefix. Text that is no phone number is returned unchanged. */
export function withDiallingCode(number: string, country: CountryCode): string {
  const national = withoutDiallingCode(number, country);
  return isNational(national, country) ? DiallingCode[country] + national : number;
}

/**
 * Returns the digits of a phone number without its dialling prefix. The text may contain blanks, brackets and hyphens,
 * as numbers in the device's contacts do.
 */
export function nationalDigits(text: string, country: CountryCode): string {
  const digits = text.replace(/[+()\-\s]/g, '');
  return withoutDiallingCode(digits, country).slice(-countryRules[country].phoneLength[1]);
}

/** Returns the text that a phone field keeps after typing or pasting: the digits, without the dialling prefix. */
export function typedNumber(text: string, country: CountryCode): string {
  return withoutDiallingCode(withPlainDigits(text).replace(/\D/g, ''), country);
}

/** Removes the zero that Paraguayans write before a phone number, because the back ends don't expect it. */
export function withoutZero(typed: string, country: CountryCode): string {
  return countryRules[country].writesZeroBeforePhone ? typed.replace(/^0(?=\d+$)/, '') : typed;
}

/**
 * Prepares a typed phone number for the check of its length. Customers in Paraguay may type a leading zero: it is added
 * or removed, depending on whether the field's length limits include it.
 */
export function numberForLengthLimits(typed: string, minLength: number, country: CountryCode): string {
  const { phoneLength, writesZeroBeforePhone } = countryRules[country];
  const number = withoutZero(typed, country);
  return writesZeroBeforePhone && minLength > phoneLength[0] ? `0${number}` : number;
}

/** Tells whether a user name is a phone number, not an e-mail address: it consists of digits only. */
export const isPhone = (text: string): boolean => /^\d+$/.test(text);

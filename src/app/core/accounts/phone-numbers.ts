import { type CountryCode, DiallingCode, countryRules } from '../names/countries';

/**
 * Phone numbers come with and without their country's dialling prefix, and some national numbers begin with
 * the same digits. So a prefix counts as one only when a whole national number follows it.
 */
function isNational(number: string, country: CountryCode): boolean {
  const [min, max] = countryRules[country].phoneLength;
  return /^\d+$/.test(number) && number.length >= min && number.length <= max;
}

/** Anything but a phone number with its prefix (a national number, a user's or an account's id) stays as it is. */
export function withoutDiallingCode(number: string, country: CountryCode): string {
  const digits = number.replace(/^\+/, '');
  const prefix = DiallingCode[country];
  const rest = digits.slice(prefix.length);
  return digits.startsWith(prefix) && isNational(rest, country) ? rest : number;
}

/** Only phone numbers get the prefix; ids stay as they are. */
export function withDiallingCode(number: string, country: CountryCode): string {
  const national = withoutDiallingCode(number, country);
  return isNational(national, country) ? DiallingCode[country] + national : number;
}

/** A number as people write it, or as their contacts hold it: its national digits. */
export function nationalDigits(text: string, country: CountryCode): string {
  const digits = text.replace(/[+()\-\s]/g, '');
  return withoutDiallingCode(digits, country).slice(-countryRules[country].phoneLength[1]);
}

/** What stays in a field for a line of the country, typed or pasted: its digits, as people write them there. */
export function typedNumber(text: string, country: CountryCode): string {
  return withoutDiallingCode(text.normalize('NFKC').replace(/\D/g, ''), country);
}

/** A typed number as requests name it. Paraguayans write a zero before theirs, which the back ends don't know. */
export function withoutZero(typed: string, country: CountryCode): string {
  return countryRules[country].writesZeroBeforePhone ? typed.replace(/^0(?=\d+$)/, '') : typed;
}

/** A typed number as the lengths of a field count it. Whether they count that zero, too, the shortest one tells. */
export function countedNumber(typed: string, minLength: number, country: CountryCode): string {
  const { phoneLength, writesZeroBeforePhone } = countryRules[country];
  const number = withoutZero(typed, country);
  return writesZeroBeforePhone && minLength > phoneLength[0] ? `0${number}` : number;
}

/** Where an e-mail address or a phone number may be typed, digits alone mean a phone. */
export const isPhone = (text: string): boolean => /^\d+$/.test(text);

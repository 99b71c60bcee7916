import type { CountryCode } from '../names/countries';

/** Four digits, also when two were typed. */
export function getExpiryYear(year: string): string {
  return year.length === 2 ? `20${year}` : year;
}

/** The brands that a new card may have when the back end names none. */
export function getAllowedCards(country: CountryCode): string[] {
  return country === 'CO' ? ['visa', 'mastercard', 'amex', 'dinersclub'] : ['visa', 'mastercard'];
}

export function getCardTypeImage(brand: string | undefined): string {
  const brands = ['mastercard', 'visa', 'amex', 'discover', 'dinersclub'];
  const known = brands.find((name) => brand?.toLowerCase().includes(name));
  return known ? `../assets/credit-card-icons/${known}.svg` : '../assets/imgs/card_image_icon.svg';
}

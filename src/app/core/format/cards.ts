export function getExpiryYear(year: string): string {
  return year.length === 2 ? `20${year}` : year;
}

export function getCardTypeImage(brand: string | undefined): string {
  const brands = ['mastercard', 'visa', 'amex', 'discover', 'dinersclub'];
  const known = brands.find((name) => brand?.toLowerCase().includes(name));
  return known ? `../assets/credit-card-icons/${known}.svg` : '../assets/imgs/card_image_icon.svg';
}

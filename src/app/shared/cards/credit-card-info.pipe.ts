import { Pipe, PipeTransform } from '@angular/core';
import { type CardBrand, cardBrandOf } from './card-brand';

interface CardInfo {
  name: string;
  image: string;
}

const icon = (brand: CardBrand) => `../assets/credit-card-icons/${brand}.svg`;
const unknownCard: CardInfo = { name: '', image: '../assets/imgs/card_image_icon.svg' };
const brands: Partial<Record<CardBrand, CardInfo>> = {
  mastercard: { name: 'Mastercard', image: icon('mastercard') },
  visa: { name: 'VISA', image: icon('visa') },
  amex: { name: 'AMEX', image: icon('amex') },
  dinersclub: { name: 'Dinersclub', image: icon('dinersclub') },
  discover: { name: 'Discover', image: icon('discover') },
};

/** The brand of a card number: its name, or its icon. A brand that the operator does not take has neither. */
@Pipe({ name: 'creditCardInfo' })
export class CreditCardInfoPipe implements PipeTransform {
  transform(number: string | null | undefined, what: keyof CardInfo): string | undefined {
    if (!number) return undefined;
    const brand = cardBrandOf(number);
    // Behind a masked start only the last digits are left, and they say nothing about the brand.
    const isKnown = brand && !Number.isNaN(Number(number.slice(0, 4)));
    return (isKnown ? brands[brand] : unknownCard)?.[what];
  }
}

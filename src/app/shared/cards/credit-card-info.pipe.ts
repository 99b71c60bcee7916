import { Pipe, PipeTransform } from '@angular/core';
import { getCardTypeImage } from '@core/format/cards';
import { type CardBrand, cardBrandOf } from './card-brand';

const names: Partial<Record<CardBrand, string>> = {
  mastercard: 'Mastercard',
  visa: 'VISA',
  amex: 'AMEX',
  dinersclub: 'Dinersclub',
  discover: 'Discover',
};

/** Returns the name or the icon of a card number's brand. A brand that the operator doesn't accept has neither. */
@Pipe({ name: 'creditCardInfo' })
export class CreditCardInfoPipe implements PipeTransform {
  transform(number: string | null | undefined, what: 'name' | 'image'): string | undefined {
    if (!number) return undefined;
    // The brand of a masked number is unknown, because only its last digits are shown.
    const brand = Number.isNaN(Number(number.slice(0, 4))) ? undefined : cardBrandOf(number);
    const name = brand ? names[brand] : '';
    if (what === 'name' || name === undefined) return name;
    return getCardTypeImage(brand);
  }
}

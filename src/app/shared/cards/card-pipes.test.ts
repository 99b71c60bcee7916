/*
 * Checks in tables how card numbers are presented: the brand's name or icon, and the masked
 * number. Both pipes are created directly, without Angular's test bed.
 */
import { describe, expect, test } from 'vitest';
import { CreditCardInfoPipe } from './credit-card-info.pipe';
import { CreditCardMaskPipe } from './credit-card-mask.pipe';

describe('CreditCardInfoPipe', () => {
  const info = new CreditCardInfoPipe();

  // An empty name means that the brand is unknown, as when the first four characters aren't a
  // number; undefined means a recognised brand without a name, or no number. Prefix order matters:
  // 6220 matches maestro first, while 6221 falls through to discover.
  test.each([
    ['4111111111111111', 'VISA'],
    ['411111******1111', 'VISA'],
    ['2221000000000009', 'Mastercard'],
    ['5555 5555 5555 4444', 'Mastercard'],
    ['378282246310005', 'AMEX'],
    ['30569309025904', 'Dinersclub'],
    ['6221260000000000', 'Discover'],
    // These brands aren't accepted by the operator, but their numbers begin like those of accepted brands.
    ['5018000000000009', undefined],
    ['6220000000000000', undefined],
    ['6200000000000005', undefined],
    ['************4242', ''],
    ['9999999999999999', ''],
    ['', undefined],
    [undefined, undefined],
  ])('the brand of %s is %s', (number, name) => expect(info.transform(number, 'name')).toBe(name));

  // An unknown brand still gets a generic icon, but a brand without a name gets none.
  test.each([
    ['4111111111111111', '../assets/credit-card-icons/visa.svg'],
    ['************4242', '../assets/imgs/card_image_icon.svg'],
    ['5018000000000009', undefined],
  ])('the icon of %s is %s', (number, image) => expect(info.transform(number, 'image')).toBe(image));
});

describe('CreditCardMaskPipe', () => {
  const mask = new CreditCardMaskPipe();

  // Spaces are dropped before grouping, but hyphens count as characters, so the hyphenated number
  // yields 19 places. Each full group of four is followed by a space, hence the trailing one after
  // 16 digits but not after 15.
  test.each([
    ['4111111111111234', undefined, '**** **** **** 1234 '],
    ['4111111111111234', 'half' as const, '**** 1234 '],
    ['378282246310005', undefined, '**** **** ***0 005'],
    ['378282246310005', 'half' as const, '* ***0 005'],
    ['4111-1111-1111-1234', undefined, '**** **** **** ***1 234'],
    ['123 4', undefined, '*234 '],
    ['', undefined, undefined],
  ])('%s (%s) is shown as "%s"', (number, form, shown) => expect(mask.transform(number, form)).toBe(shown));
});

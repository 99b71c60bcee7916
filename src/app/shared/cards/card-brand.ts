/** Prefixes of the card numbers of each brand. Prefixes overlap: the first entry that matches counts. */
const prefixes = [
  ['maestro', /^(5018|50[236]|5[68]|639|6220|67)/],
  ['forbrugsforeningen', /^600/],
  ['dankort', /^5019/],
  ['visa', /^4/],
  ['mastercard', /^(5[1-5]|2[2-7])/],
  ['amex', /^3[47]/],
  ['dinersclub', /^3[0689]/],
  ['discover', /^(6[045]|622)/],
  ['unionpay', /^(62|88)/],
  ['jcb', /^35/],
] as const;

export type CardBrand = (typeof prefixes)[number][0];

/** Returns the brand of a card number, full or masked, if its first digits show it. */
export function cardBrandOf(number: string): CardBrand | undefined {
  const digits = number.replace(/\D/g, '');
  return prefixes.find(([, prefix]) => prefix.test(digits))?.[0];
}

/** Which prefixes belong to whom. Prefixes overlap: the first row that fits wins. */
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

/** The brand of a card number, full or masked, as far as its first digits tell. */
export function cardBrandOf(number: string): CardBrand | undefined {
  const digits = number.replace(/\D/g, '');
  return prefixes.find(([, prefix]) => prefix.test(digits))?.[0];
}

import type { PaymentMethodCode } from '@core/names/payments';
import { refuse } from '../http/endpoints';

export interface Card {
  id: string;
  number: string;
  month: number;
  year: number;
  /** Whether each payment with this card needs its security code. */
  needsCode: boolean;
}

/** Returns the expiry date of the cards that customers have at the start. */
export const cardExpiry = (): Pick<Card, 'month' | 'year'> => ({ month: 11, year: new Date().getFullYear() + 3 });

/** Card numbers with a fixed outcome. Every other valid number pays. */
export const specialCards = {
  /** The bank declines a payment with this card at once. */
  declined: '4000000000000002',
  /** The bank first accepts a payment with this card, and then refuses the same payment. */
  refused: '4000000000000010',
  /** A payment with this card stays pending. */
  pending: '4000000000000028',
  /** The bank completes a payment with this card at the third status request. */
  late: '4000000000000036',
} as const;

/** Security code (CVV) of a card that the bank refuses. It accepts every other code. */
const WRONG_CODE = '000';

const brands = [
  ['visa', 'VISA', /^4/],
  ['mastercard', 'Mastercard', /^(5[1-5]|2[2-7])/],
  ['amex', 'AMEX', /^3[47]/],
  ['dinersclub', 'Dinersclub', /^3[0689]/],
] as const;

/** Returns the brand of a card: `word` is its code in `countryRules`, `name` is what the customer reads. */
export function brandOf(number: string): { word: string; name: string } {
  const [word, name] = brands.find(([, , start]) => start.test(number)) ?? ['unknown', ''];
  return { word, name };
}

export const maskedCardNumber = ({ number }: Card): string => `**** ${number.slice(-4)}`;

export function isCardNumber(text: string): boolean {
  if (!/^\d{13,19}$/.test(text)) return false;
  const sum = Array.from(text, Number)
    .reverse()
    .reduce((total, digit, place) => total + (place % 2 ? (digit * 2 > 9 ? digit * 2 - 9 : digit * 2) : digit), 0);
  return sum % 10 === 0;
}

export type Verdict = 'paid' | 'refused' | 'pending' | 'late';

/** Returns the outcome of a card payment. Throws if the bank declines it at once. */
export function askBank(card: Card, code: string | undefined): Verdict {
  if (card.number === specialCards.declined) throw refuse(402, 'Tu banco rechazó la tarjeta.');
  if (new Date(card.year, card.month) <= new Date()) throw refuse(402, 'La tarjeta está vencida.');
  if (code === WRONG_CODE) throw refuse(402, 'El código de seguridad no es correcto.');
  return (['refused', 'pending', 'late'] as const).find((verdict) => specialCards[verdict] === card.number) ?? 'paid';
}

/** Paying account: an account of the customer at a bank or wallet. */
export interface PaymentAccount {
  /** Token that identifies the paying account in requests. */
  id: string;
  method: PaymentMethodCode;
  /** Phone, account or identity document number by which the bank or wallet knows the paying account. */
  number: string;
}

export const maskedAccountNumber = ({ number }: PaymentAccount): string => `**** ${number.slice(-4)}`;

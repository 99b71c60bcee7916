import type { PaymentMethodCode } from '@core/names/payments';
import { refuse } from '../http/endpoints';

export interface Card {
  id: string;
  number: string;
  month: number;
  year: number;
  /** Pays only with its security code. */
  needsCode: boolean;
}

/** When the cards that customers have at the start expire. */
export const cardExpiry = (): Pick<Card, 'month' | 'year'> => ({ month: 11, year: new Date().getFullYear() + 3 });

/** Cards with an outcome of their own. Every other valid one pays. */
export const specialCards = {
  /** The bank declines at once. */
  declined: '4000000000000002',
  /** The order is taken, and refused afterwards. */
  refused: '4000000000000010',
  /** The order is never decided. */
  pending: '4000000000000028',
  /** The order is decided at the third question for its status. */
  late: '4000000000000036',
} as const;

/** Every other code is right. */
const WRONG_CODE = '000';

const brands = [
  ['visa', 'VISA', /^4/],
  ['mastercard', 'Mastercard', /^(5[1-5]|2[2-7])/],
  ['amex', 'AMEX', /^3[47]/],
  ['dinersclub', 'Dinersclub', /^3[0689]/],
] as const;

/** The brand as forms and as screens name it. */
export function brandOf(number: string): { word: string; name: string } {
  const [word, name] = brands.find(([, , start]) => start.test(number)) ?? ['unknown', ''];
  return { word, name };
}

export const masked = ({ number }: Card): string => `**** ${number.slice(-4)}`;

export function isCardNumber(text: string): boolean {
  if (!/^\d{13,19}$/.test(text)) return false;
  const sum = Array.from(text, Number)
    .reverse()
    .reduce((total, digit, place) => total + (place % 2 ? (digit * 2 > 9 ? digit * 2 - 9 : digit * 2) : digit), 0);
  return sum % 10 === 0;
}

export type Verdict = 'paid' | 'refused' | 'pending' | 'late';

/** What becomes of a payment; throws when the bank declines it at once. */
export function askBank(card: Card, code: string | undefined): Verdict {
  if (card.number === specialCards.declined) throw refuse(402, 'Tu banco rechazó la tarjeta.');
  if (new Date(card.year, card.month) <= new Date()) throw refuse(402, 'La tarjeta está vencida.');
  if (code === WRONG_CODE) throw refuse(402, 'El código de seguridad no es correcto.');
  return (['refused', 'pending', 'late'] as const).find((verdict) => specialCards[verdict] === card.number) ?? 'paid';
}

/** An account at a bank or wallet with which a customer can pay. */
export interface PaymentAccount {
  /** Stands for it in requests. */
  id: string;
  method: PaymentMethodCode;
  /** A phone number, or that of the account. */
  number: string;
}

export const maskedNumber = ({ number }: PaymentAccount): string => `**** ${number.slice(-4)}`;

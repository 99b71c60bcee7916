import type { CountryCode } from '../names/countries';
import type { BackendValue, ListOf } from '../records/backend';
import type { Price } from '../records/offers';
import { listOf } from './values';

/** The money of a country, and how it is written there. */
export interface Money {
  sign: string;
  /** As prices name it. */
  currency: string;
  /** The other one of the two parts thousands. */
  decimalMark: '.' | ',';
  /** So many are always written. Cents are told, and paid, wherever there are some. */
  decimals: number;
}

const CENTS = 2;
const withCents = { decimalMark: '.', decimals: CENTS } as const;
const whole = { decimalMark: ',', decimals: 0 } as const;

/** As the back ends write it. Bolivia's has a point before the cents, too, though its banks put a comma there. */
export const moneyOf: Record<CountryCode, Money> = {
  BO: { sign: 'Bs.', currency: 'BOB', ...withCents },
  CO: { sign: '$', currency: 'COP', ...whole },
  CR: { sign: '₡', currency: 'CRC', ...whole },
  GT: { sign: 'Q', currency: 'GTQ', ...withCents },
  HN: { sign: 'L.', currency: 'HNL', ...withCents },
  NI: { sign: 'C$', currency: 'NIO', ...withCents },
  PA: { sign: 'B/.', currency: 'PAB', ...withCents },
  PY: { sign: 'Gs.', currency: 'PYG', ...whole },
  SV: { sign: '$', currency: 'USD', ...withCents },
};

/** Without one, the currency's code stands there. "SVO" is what El Salvador's back end calls its dollars. */
const otherSigns: Partial<Record<string, string>> = { USD: 'US$', SVO: '$' };

/** "Bs. 1,025.50", "Gs. 85.000", and of another country's currency "US$ 5.00". */
export function moneyText(amount: number | string, money: Money, currency = money.currency): string {
  const isOwn = currency === money.currency;
  const places = isOwn && Number.isInteger(Number(amount)) ? money.decimals : CENTS;
  const text = Number(amount).toLocaleString('en-US', { minimumFractionDigits: places, maximumFractionDigits: places });
  const marked = money.decimalMark === '.' ? text : text.replace(/[.,]/g, (mark) => (mark === '.' ? ',' : '.'));
  const sign = isOwn ? money.sign : (otherSigns[currency] ?? currency);
  return `${sign}\u00a0${marked}`;
}

// What back ends tell

/** Money as a back end tells it. What is shown of it and what goes back belong together. */
export interface Sum {
  readonly value: number;
  /** For requests: as it came, or the number that a written one means. */
  readonly amount: number | string;
  readonly currency: string;
  /** For customers. */
  readonly text: string;
}

/**
 * The money in a field, in whichever form it came: a list of prices, one price, a number, a text with the country's
 * marks, or just the text to show. Of several prices it is the one that is shown. Nothing where no amount is told.
 * `currency`: of an amount that names none.
 */
export function sumIn(field: unknown, money: Money, currency = money.currency): Sum | undefined {
  const { value: told, formattedValue } =
    isRecord(field) && !('amount' in field) ? (field as BackendValue) : { value: field };
  const shown = numberIn(formattedValue, money);
  // A list may come as a record of its places.
  const isRecordOfPrices = isRecord(told) && !('amount' in told);
  const prices = (isRecordOfPrices ? listOf(told as ListOf<Price>) : [told].flat()).flatMap((price) => {
    const { amount, currencyId }: Price = isRecord(price) ? price : { amount: price as Price['amount'] };
    const value = numberIn(amount, money);
    return value === undefined ? [] : [{ value, amount, currencyId }];
  });
  const listed = prices.find(({ value }) => value === shown) ?? prices[0];
  // A price of 0 beside a text that names another is none.
  const value = (listed?.value || shown) ?? listed?.value;
  if (value === undefined) return undefined;

  const written = [formattedValue, listed?.amount].find(isWritten);
  const named = listed?.currencyId || currencyIn(written, money) || currency;
  return {
    value,
    // What only customers can read goes back as a number.
    amount: listed?.amount && Number(listed.amount) === value ? listed.amount : value,
    currency: named,
    text: written ?? moneyText(value, money, named),
  };
}

/** The one number in a text of a back end, by the country's marks or as machines write it. */
export function numberIn(text: unknown, money: Money): number | undefined {
  if (typeof text === 'number') return Number.isNaN(text) ? undefined : text;
  if (typeof text !== 'string') return undefined;
  const plain = text.normalize('NFKC').replace(/\p{L}+\/?\.?/gu, ' ');
  const numbers = plain.match(/\d+(\s\d{3})+(?!\d)([.,]\d+)?|[.,]?\d[\d.,'’]*/g) ?? [];
  if (numbers.length !== 1) return undefined;
  const digits = withMarks(numbers[0].replace(/\s|[.,]$/g, ''), money);
  const isMachines = /^\d*\.?\d+$/.test(digits) && !inThousands.test(digits);
  const parts = partsOf(digits, money);
  const amount = isMachines ? Number(digits) : parts ? Number(`${parts.whole}.${parts.decimals}`) : undefined;
  return amount && plain.split(numbers[0])[0].includes('-') ? -amount : amount;
}

/** Digits alone don't say of what they are. */
const isWritten = (text: unknown): text is string => typeof text === 'string' && /[^\d.,'’\s-]/.test(text);

function currencyIn(text: string | undefined, money: Money): string | undefined {
  const signOf = (written = '') => written.replace(/[^\p{L}\p{Sc}]/gu, '').toUpperCase();
  const sign = signOf(text);
  // Panama's balboas are dollars.
  if (sign === signOf(money.sign) || (sign === '$' && money.currency === 'PAB')) return money.currency;
  // "$", "US$", in Bolivia "$us", or "$ 5.00 USD".
  if (/^[USD]*\$[USD]*$/.test(sign)) return 'USD';
  // Hondurans write "Lps.", and a price may be one "al mes".
  return Object.values(moneyOf).find(({ currency }) => currency === sign)?.currency;
}

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

// What customers type

/**
 * What stays in a field for money: digits and marks, as they were typed or pasted, without the currency. Marks are
 * kept, for whoever types on would else make 100000 of "1000,00".
 * `places`: how many decimals the field takes, where the back end says it.
 */
export function typedAmount(text: string, money: Money, places = CENTS): string {
  const plain = withMarks(text.normalize('NFKC').replace(/\p{L}+\/?\.?/gu, ''), money).replace(/(?!^-)[^\d.,]/g, '');
  const decimals = partsOf(plain, marksIn(money, places))?.decimals ?? '';
  const surplus = decimals.length - CENTS;
  return surplus > 0 ? plain.slice(0, -surplus) : plain;
}

/**
 * The amount that was typed, as requests carry it: "1200.5". Nothing for what can't be read as one.
 * `places`: how many decimals are taken, where that is said.
 */
export function readAmount(text: string, money: Money, places = CENTS): string {
  const parts = partsOf(typedAmount(text, money, places), marksIn(money, places));
  if (!parts) return '';
  const typed = parts.decimals.slice(0, places);
  const decimals = money.decimals || Number(typed) ? typed : '';
  return (parts.whole.replace(/^0+(?=\d)/, '') || '0') + (decimals && `.${decimals}`);
}

type Marks = Partial<Pick<Money, 'decimalMark' | 'decimals'>>;

/** In a field that takes no decimals, a mark before three digits always parts thousands. */
const marksIn = (money: Money, places: number): Marks => (places ? money : {});

const withMarks = (text: string, { decimalMark }: Money) => text.replace(/['’]/g, decimalMark === '.' ? ',' : '.');

const inThousands = /^[1-9]\d{0,2}([.,])\d{3}(\1\d{3})*$/;

function partsOf(text: string, { decimalMark, decimals = 0 }: Marks): { whole: string; decimals: string } | undefined {
  const [, whole, mark, rest = ''] = /^(.*?)(?:([.,])(\d*))?$/.exec(text) ?? ['', ''];
  const digits = (part: string) => part.replace(/[.,]/g, '');
  // A single mark before three digits can be either: the country's money decides.
  const isDecimalMark = mark === decimalMark && decimals > 0 && /^\d*$/.test(whole);
  if (inThousands.test(text) && !isDecimalMark) return { whole: digits(text), decimals: '' };
  const isWhole = /^\d*$/.test(whole) || (inThousands.test(whole) && !whole.includes(mark));
  const canBeDecimals = mark === decimalMark || rest.length < 3;
  return /\d/.test(text) && isWhole && canBeDecimals ? { whole: digits(whole), decimals: rest } : undefined;
}

import type { CountryCode } from '../names/countries';
import type { BackendValue, ListOf } from '../records/backend';
import type { Price } from '../records/offers';
import { withPlainDigits } from './digits';
import { listOf } from './values';

/** Currency of a country, and how amounts are written there. */
export interface Money {
  sign: string;
  /** Currency code that the back end's prices contain, such as "BOB". */
  currency: string;
  /** Character before the decimals: a point or a comma. The other one separates thousands. */
  decimalMark: '.' | ',';
  /** Number of decimals with which an amount without cents is written. Amounts with cents always have two decimals. */
  decimals: number;
}

const CENTS = 2;
const withCents = { decimalMark: '.', decimals: CENTS } as const;
const whole = { decimalMark: ',', decimals: 0 } as const;

/**
 * Currency of each country, as the back ends write it. Bolivia's back end puts a point before the cents, although the
 * country's banks use a comma.
 */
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

/**
 * Signs for amounts that aren't in the country's currency. A currency without an entry is written with its code. "SVO"
 * is the code that El Salvador's back end uses for dollars.
 */
const otherSigns: Partial<Record<string, string>> = { USD: 'US$', SVO: '$' };

/** Writes an amount for customers: "Bs. 1,025.50", "Gs. 85.000" or, in another currency, "US$ 5.00". */
export function moneyText(amount: number | string, money: Money, currency = money.currency): string {
  const isOwn = currency === money.currency;
  const places = isOwn && Number.isInteger(Number(amount)) ? money.decimals : CENTS;
  const text = Number(amount).toLocaleString('en-US', { minimumFractionDigits: places, maximumFractionDigits: places });
  const marked = money.decimalMark === '.' ? text : text.replace(/[.,]/g, (mark) => (mark === '.' ? ',' : '.'));
  const sign = isOwn ? money.sign : (otherSigns[currency] ?? currency);
  return `${sign}\u00a0${marked}`;
}

// Functions that read amounts in answers of back ends

/** Amount that a back end sent, with the form that requests need and the text that customers see. */
export interface Sum {
  readonly value: number;
  /**
   * Amount for requests: as the back end sent it or, if that was a formatted text such as "Bs. 25.50", the number in
   * that text.
   */
  readonly amount: number | string;
  readonly currency: string;
  /** Amount with its currency, as customers see it. */
  readonly text: string;
}

/**
 * Reads the amount from a field of a back end's answer. The field can be a list of prices, one price, a number, a text
 * as customers see it, or a record that contains only a formatted text. Among several prices, returns the one that the
 * formatted text shows. Returns undefined if the field contains no amount. `currency` is used if the field names no
 * currency.
 */
export function sumIn(field: unknown, money: Money, currency = money.currency): Sum | undefined {
  const { value: priceOrList, formattedValue } =
    isRecord(field) && !('amount' in field) ? (field as BackendValue) : { value: field };
  const shown = numberIn(formattedValue, money);
  // Some back ends send the list of prices as a record whose keys are the positions in the list.
  const isRecordOfPrices = isRecord(priceOrList) && !('amount' in priceOrList);
  const prices = (isRecordOfPrices ? listOf(priceOrList as ListOf<Price>) : [priceOrList].flat()).flatMap((price) => {
    const { amount, currencyId }: Price = isRecord(price) ? price : { amount: price as Price['amount'] };
    const value = numberIn(amount, money);
    return value === undefined ? [] : [{ value, amount, currencyId }];
  });
  const listed = prices.find(({ value }) => value === shown) ?? prices[0];
  // Ignore a price of 0 if the formatted text contains another amount.
  const value = (listed?.value || shown) ?? listed?.value;
  if (value === undefined) return undefined;

  const written = [formattedValue, listed?.amount].find(isWritten);
  const named = listed?.currencyId || currencyIn(written, money) || currency;
  return {
    value,
    // Replace a formatted text such as "Bs. 25.50" with the number in it, because requests must not contain such a
    // text.
    amount: listed?.amount && Number(listed.amount) === value ? listed.amount : value,
    currency: named,
    text: written ?? moneyText(value, money, named),
  };
}

/**
 * Returns the number in a text that a back end sent. The text can be written for customers ("1.200,50") or as plain
 * data ("1200.5"). Returns undefined if it contains no number, or several.
 */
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

/** Tells whether a value is a text that contains more than a number, such as a currency. */
const isWritten = (text: unknown): text is string => typeof text === 'string' && /[^\d.,'’\s-]/.test(text);

function currencyIn(text: string | undefined, money: Money): string | undefined {
  const signOf = (written = '') => written.replace(/[^\p{L}\p{Sc}]/gu, '').toUpperCase();
  const sign = signOf(text);
  // In Panama, the dollar sign also stands for the country's own currency, the balboa.
  if (sign === signOf(money.sign) || (sign === '$' && money.currency === 'PAB')) return money.currency;
  // Dollars are written "$", "US$", "$ 5.00 USD" or, in Bolivia, "$us".
  if (/^[USD]*\$[USD]*$/.test(sign)) return 'USD';
  // Return undefined if the text names no currency code: it may contain a sign such as "Lps.", or words such as "al
  // mes".
  return Object.values(moneyOf).find(({ currency }) => currency === sign)?.currency;
}

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

// Functions that read amounts typed by customers

/**
 * Returns the part of a typed or pasted text that an amount field keeps: digits, points and commas, but no currency.
 * Points and commas stay, because "1000,00" would otherwise become 100000. `places` is the number of decimals that the
 * field accepts, if the back end names it.
 */
export function typedAmount(text: string, money: Money, places = CENTS): string {
  const plain = withMarks(withPlainDigits(text.normalize('NFKC')).replace(/\p{L}+\/?\.?/gu, ''), money).replace(
    /(?!^-)[^\d.,]/g,
    '',
  );
  const decimals = partsOf(plain, marksIn(money, places))?.decimals ?? '';
  const surplus = decimals.length - CENTS;
  return surplus > 0 ? plain.slice(0, -surplus) : plain;
}

/**
 * Converts an amount that a customer typed to the form that requests need, such as "1200.5". Returns an empty text if
 * the amount can't be read. `places` is the number of decimals that the field accepts, if it is known.
 */
export function readAmount(text: string, money: Money, places = CENTS): string {
  const parts = partsOf(typedAmount(text, money, places), marksIn(money, places));
  if (!parts) return '';
  const typed = parts.decimals.slice(0, places);
  const decimals = money.decimals || Number(typed) ? typed : '';
  return (parts.whole.replace(/^0+(?=\d)/, '') || '0') + (decimals && `.${decimals}`);
}

type Marks = Partial<Pick<Money, 'decimalMark' | 'decimals'>>;

/**
 * Returns the country's decimal mark and number of decimals, for reading a typed amount. Returns neither if the field
 * accepts no decimals, so that a point or comma before three digits always separates thousands.
 */
const marksIn = (money: Money, places: number): Marks => (places ? money : {});

/** Replaces apostrophes and Arabic marks by the points and commas that the country writes in amounts. */
const withMarks = (text: string, { decimalMark }: Money) =>
  text.replace(/['’\u066C]/g, decimalMark === '.' ? ',' : '.').replace(/\u066B/g, decimalMark);

const inThousands = /^[1-9]\d{0,2}([.,])\d{3}(\1\d{3})*$/;

function partsOf(text: string, { decimalMark, decimals = 0 }: Marks): { whole: string; decimals: string } | undefined {
  const [, whole, mark, rest = ''] = /^(.*?)(?:([.,])(\d*))?$/.exec(text) ?? ['', ''];
  const digits = (part: string) => part.replace(/[.,]/g, '');
  // A single point or comma before three digits can separate thousands or decimals, depending on the country's
  // currency.
  const isDecimalMark = mark === decimalMark && decimals > 0 && /^\d*$/.test(whole);
  if (inThousands.test(text) && !isDecimalMark) return { whole: digits(text), decimals: '' };
  const isWhole = /^\d*$/.test(whole) || (inThousands.test(whole) && !whole.includes(mark));
  const canBeDecimals = mark === decimalMark || rest.length < 3;
  return /\d/.test(text) && isWhole && canBeDecimals ? { whole: digits(whole), decimals: rest } : undefined;
}

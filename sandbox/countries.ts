import type { CountryCode } from '@core/names/countries';
import { DiallingCode } from '../src/app/core/names/countries';

interface CountryFacts {
  /** Names that the country's back end uses for the kinds of plan. */
  planWords: Record<'prepaid' | 'postpaid' | 'hybrid', string>;
  /** First digits and length of a mobile number, without the dialling prefix. */
  mobile: { start: string; length: number };
  money: { sign: string; currencyId: string; decimals: 0 | 2; perDollar: number; step: number };
  /** Usual identity document: its code and its name. */
  document: [code: string, name: string];
  address: string;
}

const unifiedWords = { prepaid: 'PRE', postpaid: 'POS', hybrid: 'HYB' };

const facts: Record<CountryCode, CountryFacts> = {
  BO: {
    planWords: unifiedWords,
    mobile: { start: '7', length: 8 },
    money: { sign: 'Bs. ', currencyId: 'BOB', decimals: 2, perDollar: 7, step: 0.5 },
    document: ['CI', 'Cédula de identidad'],
    address: 'Av. Arce 2150, La Paz',
  },
  CO: {
    planWords: { prepaid: 'prepago', postpaid: 'pospago', hybrid: 'hibrido' },
    mobile: { start: '300', length: 10 },
    money: { sign: '$ ', currencyId: 'COP', decimals: 0, perDollar: 4000, step: 500 },
    document: ['CC', 'Cédula de ciudadanía'],
    address: 'Calle 72 # 10-34, Bogotá',
  },
  CR: {
    planWords: unifiedWords,
    mobile: { start: '8', length: 8 },
    money: { sign: '₡ ', currencyId: 'CRC', decimals: 0, perDollar: 500, step: 100 },
    document: ['CI', 'Cédula de identidad'],
    address: 'Avenida Escazú 12, San José',
  },
  SV: {
    planWords: unifiedWords,
    mobile: { start: '7', length: 8 },
    money: { sign: '$ ', currencyId: 'USD', decimals: 2, perDollar: 1, step: 0.25 },
    document: ['DUI', 'DUI'],
    address: 'Calle El Mirador 87, San Salvador',
  },
  GT: {
    planWords: { prepaid: 'PREPAGO', postpaid: 'CREDITO', hybrid: 'HIB' },
    mobile: { start: '5', length: 8 },
    money: { sign: 'Q ', currencyId: 'GTQ', decimals: 2, perDollar: 8, step: 1 },
    document: ['DPI', 'DPI'],
    address: '6a avenida 10-20, zona 10, Guatemala',
  },
  HN: {
    planWords: unifiedWords,
    mobile: { start: '9', length: 8 },
    money: { sign: 'L. ', currencyId: 'HNL', decimals: 2, perDollar: 25, step: 1 },
    document: ['DNI', 'DNI'],
    address: 'Bulevar Morazán 45, Tegucigalpa',
  },
  NI: {
    planWords: unifiedWords,
    mobile: { start: '8', length: 8 },
    money: { sign: 'C$ ', currencyId: 'NIO', decimals: 2, perDollar: 37, step: 1 },
    document: ['CI', 'Cédula de identidad'],
    address: 'Carretera a Masaya km 5, Managua',
  },
  PA: {
    planWords: unifiedWords,
    mobile: { start: '6', length: 8 },
    money: { sign: 'B/. ', currencyId: 'PAB', decimals: 2, perDollar: 1, step: 0.25 },
    document: ['CIP', 'Cédula de identidad personal'],
    address: 'Calle 50, edificio 8, Ciudad de Panamá',
  },
  PY: {
    planWords: unifiedWords,
    mobile: { start: '98', length: 9 },
    money: { sign: 'Gs. ', currencyId: 'PYG', decimals: 0, perDollar: 7500, step: 500 },
    document: ['CI', 'Cédula de identidad'],
    address: 'Av. Mariscal López 3794, Asunción',
  },
};

export const factsOf = (country: CountryCode): CountryFacts => facts[country];

/** Converts dollars to a rounded price in the country's currency. */
export function price(country: CountryCode, dollars: number): number {
  const { perDollar, step } = facts[country].money;
  return dollars && Math.max(step, Math.round((dollars * perDollar) / step) * step);
}

/** Formats an amount: "Bs. 1,025.50", or "Gs. 85.000" in countries without cents. */
export function moneyText(country: CountryCode, amount: number): string {
  const { sign, decimals } = facts[country].money;
  const places = Number.isInteger(amount) ? decimals : 2;
  const digits = amount.toLocaleString('en-US', { minimumFractionDigits: places, maximumFractionDigits: places });
  return sign + (decimals ? digits : digits.replace(/[.,]/g, (mark) => (mark === '.' ? ',' : '.')));
}

/** Returns the mobile number, without the dialling prefix, that ends in the given digits. */
export function mobileNumber(country: CountryCode, ending: string): string {
  const { start, length } = facts[country].mobile;
  return start.padEnd(length - ending.length, '5512') + ending;
}

/**
 * Splits a mobile number into its country and the number without the dialling prefix. Undefined if no country has such
 * a number.
 */
export function splitPhoneNumber(phone: string): { country: CountryCode; number: string } | undefined {
  const countries = Object.keys(facts) as CountryCode[];
  const country = countries.find((code) => phone.startsWith(DiallingCode[code]));
  const number = country && phone.slice(DiallingCode[country].length);
  return country && number && isMobileNumber(country, number) ? { country, number } : undefined;
}

function isMobileNumber(country: CountryCode, number: string): boolean {
  const { start, length } = facts[country].mobile;
  return /^\d+$/.test(number) && number.length === length && number[0] === start[0];
}

/** Formats a number with at most one decimal: "2.1", or "2,1" in countries without cents. */
export const decimalText = (country: CountryCode, amount: number): string =>
  String(Number(amount.toFixed(1))).replace('.', facts[country].money.decimals ? '.' : ',');

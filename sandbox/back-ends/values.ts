import type { BackendAction, BackendValue } from '@core/records/backend';
import type { CountryCode } from '@core/names/countries';
import { moneyText } from '../countries';
import type { Offer } from '../world/catalogue';

// These functions create fields of a back end's answer. Each field contains its value and the text that the app shows.

export const shown = (text: string, label?: string): BackendValue<string> => ({
  ...(label !== undefined && { label }),
  value: text,
  formattedValue: text,
  show: true,
});

export const shownMoney = (country: CountryCode, amount: number, label?: string): BackendValue<number> => ({
  ...(label !== undefined && { label }),
  value: amount,
  formattedValue: moneyText(country, amount),
  show: true,
});

/** Returns a button with its label in capitals, like the app's own buttons. */
export const button = (label: string): BackendAction => ({ show: true, label: label.toLocaleUpperCase('es') });
export const link = (label: string): BackendAction => ({ show: true, label });

export const dateText = (date: Date): string =>
  date.toLocaleDateString('es', { day: '2-digit', month: '2-digit', year: 'numeric' });

/** Formats a date as "2026-12-31", in local time. */
export const isoDay = (date: Date): string => date.toLocaleDateString('sv');

export const validityOf = ({ days }: Offer) => shown(days === 1 ? '1 día' : `${days} días`, 'Vigencia:');

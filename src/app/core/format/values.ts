import type { BackendValue, ListOf } from '../records/backend';
import type { IdentityResponse, IdentityStatus } from '../records/identity';

/** Readers of back-end records, whose fields are records with a value, or plain numbers and texts. */

/**
 * The entries of a list, however its absence, or that of one of them, is told. Back ends also write a list as a record:
 * with the places as names when one is free, or with names of its own.
 */
export function listOf<T>(list: ListOf<T> | undefined): NonNullable<T>[] {
  if (typeof list !== 'object' || list === null) return [];
  return Object.entries(list).flatMap(([place, entry]: [string, T | null]) =>
    // Named texts are no entries: that record is a single entry, or a notice.
    entry === null || entry === undefined || entry === '' || (isNaN(+place) && typeof entry !== 'object')
      ? []
      : [entry],
  );
}

type Shown = string | number;
type Fields = object | null | undefined;

function isShown(value: unknown): value is Shown {
  return (typeof value === 'string' && value !== '') || (typeof value === 'number' && !Number.isNaN(value));
}

function fieldOf(record: Fields, name: string): unknown {
  return (record as Record<string, unknown> | null | undefined)?.[name];
}

/** What to show of a field: the text made for it, else its value. */
export function getFormattedValue(record: Fields, name: string): Shown {
  const field = fieldOf(record, name);
  const { formattedValue, value } = (field ?? {}) as BackendValue;
  return [field, formattedValue, value].find(isShown) ?? '';
}

/** The price of a field, in whichever of its forms it came: plain, a list of prices, one price, or just a text. */
export function getPriceValue(record: Fields, name: string): Shown {
  const field = fieldOf(record, name);
  if (typeof field === 'number' || typeof field === 'string') return field;
  const { value, formattedValue } = (field ?? {}) as BackendValue;
  if (Array.isArray(value)) return [value[0], value[0]?.amount, formattedValue].find(isShown) ?? '';
  // A single price of 0 leaves the word to the text, such as "Gratis".
  const amount = fieldOf(value as Fields, 'amount') || undefined;
  return [value, amount, formattedValue].find(isShown) ?? '';
}

/** A value to show, from one field or else from another; prices are read as such. */
export function getCurrentData(record: Fields, name: string, fallbackName = ''): Shown {
  if ((fieldOf(record, name) ?? undefined) === undefined) return getFormattedValue(record, fallbackName);
  return name === 'price' ? getPriceValue(record, name) : getFormattedValue(record, name);
}

/** A text that the back end may replace or switch off. */
export function getLabel(record: BackendValue<string> | null | undefined, fallback = ''): string {
  if (!record) return fallback;
  return (record.show && record.value) || '';
}

/** For what nobody can do without: it is there unless the back end says that it isn't. */
export const isOffered = (part: { show?: boolean | null } | null | undefined): boolean => part?.show !== false;

/** What the identity back end says came of a request. */
export function statusOf(answer: unknown): IdentityStatus | undefined {
  return listOf(fieldOf(answer as Fields, 'status') as IdentityResponse['status'])[0];
}

/** Its code, also of a request that was refused. */
export function returnErrorTextFromErrorResponse(answer: unknown): string {
  return statusOf(answer)?.code ?? statusOf(fieldOf(answer as Fields, 'error'))?.code ?? '';
}

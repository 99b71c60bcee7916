import type { BackendValue, ListOf } from '../records/backend';
import type { IdentityResponse, IdentityStatus } from '../records/identity';

/**
 * Functions that read the records in back ends' answers. A field of a record is a plain number or text, or a record
 * that contains the value.
 */

/**
 * Returns the entries of a list, without empty ones. Some back ends send a list as a record whose keys are positions or
 * names. Returns an empty list for any other value.
 */
export function listOf<T>(list: ListOf<T> | undefined): NonNullable<T>[] {
  if (typeof list !== 'object' || list === null) return [];
  return Object.entries(list).flatMap(([place, entry]: [string, T | null]) =>
    // If the back end sent the list as a record, leave out texts and numbers whose key is a name, such as `message`,
    // because they aren't entries of the list.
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

/** Returns the formatted text of a field in a back end's answer or, if the field has none, its plain value. */
export function getFormattedValue(record: Fields, name: string): Shown {
  const field = fieldOf(record, name);
  const { formattedValue, value } = (field ?? {}) as BackendValue;
  return [field, formattedValue, value].find(isShown) ?? '';
}

/**
 * Returns the price in a field, whichever format the back end uses. If the field contains a list of prices, returns the
 * first.
 */
export function getPriceValue(record: Fields, name: string): Shown {
  const field = fieldOf(record, name);
  if (typeof field === 'number' || typeof field === 'string') return field;
  const { value, formattedValue } = (field ?? {}) as BackendValue;
  if (Array.isArray(value)) return [value[0], value[0]?.amount, formattedValue].find(isShown) ?? '';
  // If the price is 0, show `formattedValue`, because it may say "Gratis" (free).
  const amount = fieldOf(value as Fields, 'amount') || undefined;
  return [value, amount, formattedValue].find(isShown) ?? '';
}

/**
 * Returns the value of the field `name` or, if the record doesn't contain it, of the field `fallbackName`. The field
 * "price" is read by `getPriceValue`.
 */
export function getCurrentData(record: Fields, name: string, fallbackName = ''): Shown {
  if ((fieldOf(record, name) ?? undefined) === undefined) return getFormattedValue(record, fallbackName);
  return name === 'price' ? getPriceValue(record, name) : getFormattedValue(record, name);
}

/**
 * Returns the label that the back end sends, or an empty text if the label is hidden (`show`). Returns `fallback` if
 * the back end sends no label.
 */
export function getLabel(record: BackendValue<string> | null | undefined, fallback = ''): string {
  if (!record) return fallback;
  return (record.show && record.value) || '';
}

/**
 * Tells whether to show a part of a page that the back end describes, such as a button. It is shown unless the back end
 * sets `show` to false.
 */
export const isOffered = (part: { show?: boolean | null } | null | undefined): boolean => part?.show !== false;

/** Returns the part of the identity back end's answer that tells whether the request succeeded. */
export function statusOf(answer: unknown): IdentityStatus | undefined {
  return listOf(fieldOf(answer as Fields, 'status') as IdentityResponse['status'])[0];
}

/** Returns the code, such as "LOGIN:ERR4", with which the identity back end tells the outcome of a request. */
export function returnErrorTextFromErrorResponse(answer: unknown): string {
  return statusOf(answer)?.code ?? statusOf(fieldOf(answer as Fields, 'error'))?.code ?? '';
}

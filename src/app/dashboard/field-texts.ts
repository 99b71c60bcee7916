import { keepAmountsTogether } from '@core/format/line-breaks';
import type { BackendValue } from '@core/records/backend';
import type { Measure } from '@core/records/consumption';

type Texts = ('label' | 'formattedValue')[];

/**
 * Joins texts of a back-end field into one, such as its label and its value. `texts` names them. Returns an empty text
 * if the back end hides the field.
 */
export function fieldText(value: BackendValue | null | undefined, ...texts: Texts): string {
  return value?.show ? joinTexts(...texts.map((text) => value[text])) : '';
}

/** Returns the same text as `fieldText`, but prevents line breaks within an amount. */
export function screenText(value: BackendValue | null | undefined, ...texts: Texts): string {
  return keepAmountsTogether(fieldText(value, ...texts));
}

export function joinTexts(...texts: (string | null | undefined)[]): string {
  return texts.filter(Boolean).join(' ');
}

/** Returns how much of a total is left, in percent. Undefined if the total is missing or zero. */
export function shareLeft(left: Measure | null | undefined, total: Measure | null | undefined): number | undefined {
  const share = (100 * Number(left?.value ?? 0)) / Number(total?.value ?? 0);
  return Number.isFinite(share) ? Math.min(Math.max(share, 0), 100) : undefined;
}

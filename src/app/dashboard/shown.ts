import { unbroken } from '@core/format/unbroken';
import type { BackendValue } from '@core/records/backend';
import type { Measure } from '@core/records/consumption';

type Texts = ('label' | 'formattedValue')[];

/** The texts of a field, joined; none when the back end switched it off. */
export function told(value: BackendValue | null | undefined, ...texts: Texts): string {
  return value?.show ? joined(...texts.map((text) => value[text])) : '';
}

/** The same for the screen. */
export function shown(value: BackendValue | null | undefined, ...texts: Texts): string {
  return unbroken(told(value, ...texts));
}

export function joined(...texts: (string | null | undefined)[]): string {
  return texts.filter(Boolean).join(' ');
}

/** What is left of a total, in percent; nothing when that can't be said. */
export function shareLeft(left: Measure | null | undefined, total: Measure | null | undefined): number | undefined {
  const share = (100 * Number(left?.value ?? 0)) / Number(total?.value ?? 0);
  return Number.isFinite(share) ? Math.min(Math.max(share, 0), 100) : undefined;
}

import { listOf } from '@core/format/values';
import type { ListOf } from '@core/records/backend';

/**
 * Returns the entries whose field contains the text. Account numbers ("payerAccount") are plain texts without fields,
 * so the whole entry is searched.
 */
export function filterListByText<T>(list: ListOf<T> | undefined, text: string, field: string): NonNullable<T>[] {
  const entries = listOf(list);
  if (!text) return entries;
  if (field === 'payerAccount') return entries.filter((entry) => String(entry).includes(text));
  const searched = text.toLocaleLowerCase();
  return entries.filter((entry) => fieldText(entry, field).toLocaleLowerCase().includes(searched));
}

export function fieldText(entry: unknown, field: string): string {
  return String((entry as Record<string, unknown>)[field] ?? '');
}

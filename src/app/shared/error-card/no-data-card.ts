import type { BackendValue } from '@core/records/backend';
import type { NoData } from '@core/records/consumption';
import type { ApiErrorCardData } from './api-error-card-data';

interface Answer {
  data?: { noData?: NoData | null } | null;
  config?: { title?: BackendValue<string> | null } | null;
}

/**
 * Returns the content of the card that a widget shows instead of its data, "hide" if the widget must not be shown, or
 * undefined if the widget has data. `none` is the message for an empty list. Callers pass it only if the list is empty.
 */
export function noDataCard(
  { data, config }: Answer,
  icon: ApiErrorCardData['icon'],
  none?: string,
): ApiErrorCardData | 'hide' | undefined {
  if (!data?.noData) return none ? { type: 'empty', title: config?.title, message: none, icon } : undefined;
  const { value, message } = data.noData;
  const type = value || 'empty';
  if (type === 'hide') return 'hide';
  return { type, title: config?.title, message, icon: type === 'empty' ? icon : undefined };
}

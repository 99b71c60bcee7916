import type { BackendAction } from '@core/records/backend';
import type { MaybeWithoutBill } from '@core/records/billing';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';

/**
 * Returns the message that a widget shows if there is no bill. The type "hide" removes the widget. Back ends send the
 * message in one of two formats.
 */
export function noDataNotice(answer: MaybeWithoutBill | undefined): ApiErrorCardData | undefined {
  const { data, config, noData, error } = answer ?? {};
  if (data?.noData) {
    const type = data.noData.value || 'empty';
    return { type, title: config?.title, message: config?.message, ...convergentButton(type, config?.actions) };
  }
  if (!noData) return undefined;
  const type = noData.value || 'empty';
  const title = { value: error?.title, show: true };
  return { type, title, message: error?.message, ...convergentButton(type, error?.actions) };
}

function convergentButton(type: string, actions: { convergent?: BackendAction | null } | null | undefined) {
  if (type !== 'is_convergent') return {};
  const { show, label: name } = actions?.convergent ?? {};
  return { comprarBtn: { show, name } };
}

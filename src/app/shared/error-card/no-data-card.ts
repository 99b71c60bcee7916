import type { BackendMessage, BackendValue } from '@core/records/backend';
import type { NoData } from '@core/records/consumption';
import type { ApiErrorCardData } from './api-error-card-data';

interface Answer {
  data?: { noData?: NoData | null } | null;
  config?: {
    title?: BackendValue<string> | null;
    message?: BackendMessage | string | null;
    data?: { noData?: NoData | null } | null;
  } | null;
}

/** Parts of the card that the widget provides, in case that the back end sends none. */
interface OwnParts {
  /** Icon beside the message of an empty list. */
  icon: ApiErrorCardData['icon'];
  /** Message for an empty list. */
  message?: string;
  button?: ApiErrorCardData['comprarBtn'];
}

/**
 * Returns the content of the card that a widget shows instead of its data, "hide" if the widget must not be shown, or
 * undefined if the widget has data. `isEmpty` tells that the answer lists nothing, even if it doesn't say so.
 */
export function noDataCard(answer: Answer, own: OwnParts, isEmpty = false): ApiErrorCardData | 'hide' | undefined {
  const { data, config } = answer;
  const noData = data?.noData ?? config?.data?.noData;
  if (!noData && !isEmpty) return undefined;
  const type = noData?.value || 'empty';
  if (type === 'hide') return 'hide';
  return {
    type,
    title: noData?.title ?? config?.title,
    message: noDataMessage(answer) || (type === 'empty' ? own.message : undefined),
    icon: type === 'empty' ? own.icon : undefined,
    comprarBtn: noData?.comprarBtn ? { ...own.button, ...noData.comprarBtn } : own.button,
  };
}

/** Returns the back end's reason why there is nothing to list. */
export function noDataMessage({ data, config }: Answer): string {
  return textOf(data?.noData?.message) || textOf(config?.message);
}

const textOf = (message: BackendMessage | string | null | undefined): string =>
  (typeof message === 'string' ? message : (message?.label ?? message?.body)) ?? '';

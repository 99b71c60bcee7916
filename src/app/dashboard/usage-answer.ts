import { getEventTypeValue } from '@core/analytics/failure-fields';
import type { TrackingService } from '@core/analytics/tracking.service';
import type { BackendAction } from '@core/records/backend';
import type { InternetUsage, UsageBalances } from '@core/records/consumption';
import type { ApiErrorCardData, DetailsTarget } from '@shared/error-card/api-error-card-data';

type UsageAnswer = UsageBalances | InternetUsage;

interface EmptyCard {
  icon: ApiErrorCardData['icon'];
  /** Section of the purchases page that the purchase button opens. */
  purchase: string;
  details: DetailsTarget;
  showsWebComponent: boolean;
}

/** Returns the address that a button opens outside the app. Undefined if the button opens no outside page. */
export function outsideAddress(action: BackendAction | null | undefined): string | undefined {
  return (action?.type === 'link' && action.externalUrl) || undefined;
}

/**
 * Returns the message that a usage widget shows if the answer contains no balances. Only a message of the type "empty"
 * has buttons.
 */
export function usageNoData({ data, config }: UsageAnswer, empty: EmptyCard): ApiErrorCardData | undefined {
  if (!data?.noData) return undefined;
  const card = { type: data.noData.value ?? '', title: config?.title, message: config?.message };
  if (card.type !== 'empty') return card;
  const { showDetail, purchase, showDetailWebComponent: webComponent } = config?.actions ?? {};
  return {
    ...card,
    icon: empty.icon,
    comprarBtn: { show: purchase?.show, name: purchase?.label, value: empty.purchase },
    verDetallesBtn: { show: showDetail?.show, name: showDetail?.label, value: empty.details },
    webComponentBtn: webComponent && { show: empty.showsWebComponent, name: webComponent.label, value: webComponent },
  };
}

export function trackNoData(tracking: TrackingService, { data, config }: UsageAnswer): void {
  if (!data?.noData) return;
  const fields = {
    error_event: data.noData.value,
    message: `${config?.title?.value ?? ''} - ${config?.message ?? ''}`,
    event_type: getEventTypeValue(data.noData.value),
  };
  tracking.segmentTrack('Message Displayed', fields);
}

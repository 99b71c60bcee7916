import type { AlertKind } from '@core/events/event-emit.service';

const arrivalMessages = [
  ['addServiceSuccess', 'success', 'El nuevo servicio ha sido agregado.'],
  ['isSyncAPISuccess', 'success', 'DASHBOARD.ACCOUNT_API_SYNC_SUCCESS'],
  ['isSyncAPIFailure', 'error', 'DASHBOARD.ACCOUNT_API_SYNC_FAILURE'],
] as const;

type Arrival = Partial<Record<(typeof arrivalMessages)[number][0], boolean>>;

/** Message about an action that led to the list of accounts. `text` may be a translation key. */
export interface ArrivalMessage {
  type: AlertKind;
  text: string;
}

export function arrivalMessage(arrival: Arrival): ArrivalMessage | undefined {
  const [, type, text] = arrivalMessages.find(([name]) => arrival[name]) ?? [];
  return type && text ? { type, text } : undefined;
}

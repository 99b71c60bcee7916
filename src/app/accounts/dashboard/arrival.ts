import type { AlertKind } from '@core/events/event-emit.service';

const arrivalMessages = [
  ['addServiceSuccess', 'success', 'El nuevo servicio ha sido agregado.'],
  ['isSyncAPISuccess', 'success', 'DASHBOARD.ACCOUNT_API_SYNC_SUCCESS'],
  ['isSyncAPIFailure', 'error', 'DASHBOARD.ACCOUNT_API_SYNC_FAILURE'],
] as const;

type Arrival = Partial<Record<(typeof arrivalMessages)[number][0], boolean>>;

/**
 * Message that the list of accounts shows if it opens after an action, such as linking an account. `text` may be a
 * translation key.
 */
export interface ArrivalMessage {
  type: AlertKind;
  text: string;
}

export function arrivalMessage(arrival: Arrival): ArrivalMessage | undefined {
  const [, type, text] = arrivalMessages.find(([name]) => arrival[name]) ?? [];
  return type && text ? { type, text } : undefined;
}

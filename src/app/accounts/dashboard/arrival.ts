import type { AlertKind } from '@core/events/event-emit.service';

const outcomes = [
  ['addServiceSuccess', 'success', 'El nuevo servicio ha sido agregado.'],
  ['isSyncAPISuccess', 'success', 'DASHBOARD.ACCOUNT_API_SYNC_SUCCESS'],
  ['isSyncAPIFailure', 'error', 'DASHBOARD.ACCOUNT_API_SYNC_FAILURE'],
] as const;

type Arrival = Partial<Record<(typeof outcomes)[number][0], boolean>>;

/** Returns the message about an action that led to the list of accounts. `text` may be a translation key. */
export function outcomeOf(arrival: Arrival): { type: AlertKind; text: string } | undefined {
  const [, type, text] = outcomes.find(([name]) => arrival[name]) ?? [];
  return type && text ? { type, text } : undefined;
}

import type { BackendAction } from '@core/records/backend';

/** The buttons that the back end describes, by name. One button has several names, each step its own. */
export type Actions = Record<string, BackendAction | null | undefined>;

/** What such a button says, `unnamed` if the back end has no word for it; nothing when it shows none of its names. */
export function labelOf(actions: Actions, names: readonly string[], unnamed = 'CONTINUAR'): string | undefined {
  if (!names.some((name) => actions[name]?.show)) return undefined;
  return String(names.map((name) => actions[name]?.label).find(Boolean) ?? unnamed);
}

import type { BackendAction } from '@core/records/backend';

/** The buttons that the back end describes, by name. One button has several names, each step its own. */
export type Actions = Record<string, BackendAction | null | undefined>;

/**
 * What the button says that leads on, `unnamed` if the back end has no word for it. Only a back end that hides it,
 * under whatever name, takes it away: nobody could go on because a field is absent.
 */
export function labelOf(actions: Actions, names: readonly string[], unnamed = 'CONTINUAR'): string | undefined {
  const shows = names.map((name) => actions[name]?.show);
  if (shows.includes(false) && !shows.includes(true)) return undefined;
  return String(names.map((name) => actions[name]?.label).find(Boolean) ?? unnamed);
}

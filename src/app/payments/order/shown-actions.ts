import type { BackendAction } from '@core/records/backend';

/** Buttons that the back end describes, by name. The same button has different names in different steps. */
export type Actions = Record<string, BackendAction | null | undefined>;

/**
 * Returns the label of the button that leads on, or `unnamed` if the back end sends none. Returns undefined only if the
 * back end hides the button: a missing field must not keep the user from going on.
 */
export function labelOf(actions: Actions, names: readonly string[], unnamed = 'CONTINUAR'): string | undefined {
  const shows = names.map((name) => actions[name]?.show);
  if (shows.includes(false) && !shows.includes(true)) return undefined;
  return String(names.map((name) => actions[name]?.label).find(Boolean) ?? unnamed);
}

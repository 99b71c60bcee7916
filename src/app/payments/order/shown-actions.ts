import type { BackendAction } from '@core/records/backend';

/** Buttons that the back end describes, by name. The same button has different names in different steps. */
export type Actions = Record<string, BackendAction | null | undefined>;

/**
 * Returns the label of a step's main button, or `unnamed` if the back end sends no label. Returns undefined only if the
 * back end hides the button: if its description is merely missing, the user must still be able to continue.
 */
export function labelOf(actions: Actions, names: readonly string[], unnamed = 'CONTINUAR'): string | undefined {
  const shows = names.map((name) => actions[name]?.show);
  if (shows.includes(false) && !shows.includes(true)) return undefined;
  return String(names.map((name) => actions[name]?.label).find(Boolean) ?? unnamed);
}

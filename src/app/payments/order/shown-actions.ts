import type { BackendAction } from '@core/records/backend';

/**
 * Buttons of a payment step, as the back end describes them. Each key is the name of a button, which differs between
 * steps.
 */
export type Actions = Record<string, BackendAction | null | undefined>;

/**
 * Returns the label of a step's main button, or `unnamed` if the back end sends no label. Returns undefined if the back
 * end hides the button. A button whose description is missing is shown, so that the user can continue.
 */
export function labelOf(actions: Actions, names: readonly string[], unnamed = 'CONTINUAR'): string | undefined {
  const shows = names.map((name) => actions[name]?.show);
  if (shows.includes(false) && !shows.includes(true)) return undefined;
  return String(names.map((name) => actions[name]?.label).find(Boolean) ?? unnamed);
}

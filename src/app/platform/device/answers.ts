import { Capacitor } from '@capacitor/core';

/** Milliseconds. */
const SOON = 2000;
/** Leaves time for a question to the user in between. */
const PATIENCE = 30_000;

const after = (time: number): Promise<undefined> => new Promise((end) => setTimeout(() => end(undefined), time));

/**
 * The answer, or nothing when it takes longer. What opens above the app refuses at once; else many a plugin answers only
 * when the user has left it, or never.
 */
export const soon = <T>(answer: Promise<T>, time = SOON): Promise<T | undefined> => Promise.race([answer, after(time)]);

/** Fails when the phone stays silent, so that whatever waits for it has an end. */
export const inTime = <T>(answer: Promise<T>): Promise<T> =>
  Promise.race([
    answer,
    after(PATIENCE).then(() => {
      throw new Error('The phone gave no answer');
    }),
  ]);

/** For what the app can do without. */
export function attempt(call: Promise<unknown> | undefined): void {
  call?.catch((failure) => console.warn('The phone refused', failure));
}

/** Why a plugin refused. Classes of errors don't tell it: some plugins bring a Capacitor of their own along. */
export const codeOf = (failure: unknown): string | undefined => (failure as { code?: string } | undefined)?.code;

/**
 * Whether the app was built with the plugin's native part. `Capacitor.isPluginAvailable` is content with its scripts,
 * and without the other part some of those call themselves for ever.
 */
export function isBuiltIn(plugin: string): boolean {
  const { PluginHeaders } = Capacitor as { PluginHeaders?: readonly { name: string }[] };
  return PluginHeaders?.some(({ name }) => name === plugin) ?? false;
}

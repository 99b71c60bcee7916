import { Capacitor } from '@capacitor/core';

/** Default time to wait for a plugin's answer, in milliseconds. */
const SHORT_WAIT = 2000;
/**
 * Longest time to wait for a plugin's answer, in milliseconds. The user may have to answer a permission question in
 * between.
 */
const LONGEST_WAIT = 30_000;

const after = (time: number): Promise<undefined> => new Promise((end) => setTimeout(() => end(undefined), time));

/**
 * Resolves with a plugin's answer, or with undefined if the plugin doesn't answer within `time` milliseconds. For a
 * call that opens a screen above the app, undefined means success: a plugin rejects at once if it can't open the
 * screen, but may answer only when the user has left the screen, or never.
 */
export const answerOrUndefined = <T>(answer: Promise<T>, time = SHORT_WAIT): Promise<T | undefined> =>
  Promise.race([answer, after(time)]);

/** Resolves with a plugin's answer. Rejects if the plugin doesn't answer in time, so that no caller waits forever. */
export const answerOrFail = <T>(answer: Promise<T>): Promise<T> =>
  Promise.race([
    answer,
    after(LONGEST_WAIT).then(() => {
      throw new Error('The phone gave no answer');
    }),
  ]);

/** Logs the failure of a plugin's call. It is meant for calls whose failure doesn't matter to the app. */
export function attempt(call: Promise<unknown> | undefined): void {
  call?.catch((failure) => console.warn('The phone refused', failure));
}

/**
 * Returns the error code of a plugin's rejection. Reads it from any object, because some plugins bundle their own copy
 * of Capacitor, whose error class differs from the app's.
 */
export const codeOf = (failure: unknown): string | undefined => (failure as { code?: string } | undefined)?.code;

/**
 * Tells whether the app was built with the plugin's native part. `Capacitor.isPluginAvailable` is also true if only the
 * plugin's scripts are there, and some of those then call themselves endlessly.
 */
export function isBuiltIn(plugin: string): boolean {
  const { PluginHeaders } = Capacitor as { PluginHeaders?: readonly { name: string }[] };
  return PluginHeaders?.some(({ name }) => name === plugin) ?? false;
}

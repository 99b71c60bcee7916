import { Capacitor } from '@capacitor/core';
import { from, lastValueFrom, timeout } from 'rxjs';

/** Milliseconds. */
const PATIENCE = 5000;

/**
 * Whether the app was built with the plugin's native part. `Capacitor.isPluginAvailable` is content with its scripts,
 * and without the other part some of those call themselves for ever.
 */
export function isBuiltIn(plugin: string): boolean {
  const { PluginHeaders } = Capacitor as { PluginHeaders?: readonly { name: string }[] };
  return PluginHeaders?.some(({ name }) => name === plugin) ?? false;
}

/**
 * For what the device answers by itself, without its user. All plugins of Android share one thread: when one gets stuck
 * there, the others are silent, too.
 */
export const inTime = <T>(answer: Promise<T>): Promise<T> => lastValueFrom(from(answer).pipe(timeout(PATIENCE)));

/** Why a plugin refused. Classes of errors don't tell it: some plugins bring a Capacitor of their own along. */
export const codeOf = (failure: unknown): string | undefined => (failure as { code?: string } | undefined)?.code;

/** For what the app goes on without. */
export function attempt(work: Promise<unknown> | undefined): void {
  work?.catch((failure) => console.warn('The device refused', failure));
}

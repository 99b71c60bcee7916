import { ErrorHandler, Injector, type Signal, type Type, effect, inject, signal, untracked } from '@angular/core';
import { NetworkInfo } from '@platform/device-info';
import { NEVER, filter, firstValueFrom, merge, timer } from 'rxjs';

/** Milliseconds between two tries in a network without internet access. Browsers don't report when access returns. */
const PAUSE = 5000;

/** Error that stands for a lost connection. It has the form of a failed request. */
export const unconnected = { status: 0 };

/**
 * Tells whether the app's own host can be reached. Browsers report being online in any network, and give no reason when
 * code fails to load.
 */
export async function reachesHost(network: NetworkInfo): Promise<boolean> {
  if (!network.isOnline()) return false;
  try {
    const { status } = await fetch(document.baseURI, { method: 'HEAD', cache: 'no-store' });
    // The service worker answers with status 504 if the host can't be reached.
    return status !== 504;
  } catch {
    return false;
  }
}

/** Loads code for a part of a page. If that fails although the host can be reached, it tries once more. */
export async function loadCode<T>(load: () => Promise<T>, network: NetworkInfo): Promise<T> {
  try {
    return await load();
  } catch {
    if (await reachesHost(network)) return load();
    throw unconnected;
  }
}

/**
 * Loads code that is certainly needed at some time. If there is no connection, calls `onMissing` once, and continues
 * when the connection is back. Rejects if the host answers, but doesn't have the code.
 */
export async function loadCodeOnceConnected<T>(
  load: () => Promise<T>,
  network: NetworkInfo,
  onMissing?: (failure: unknown) => void,
): Promise<T> {
  try {
    return await loadCode(load, network);
  } catch (failure) {
    if (failure !== unconnected) throw failure;
    onMissing?.(failure);
  }
  const isBack = network.changes.pipe(filter(() => network.isOnline()));
  await firstValueFrom(merge(isBack, network.isOnline() ? timer(PAUSE) : NEVER));
  return loadCodeOnceConnected(load, network);
}

/** Loads a service for background work. Waits while there is no connection, because no user would repeat such work. */
export function injectWithConnection<T>(load: () => Promise<Type<T>>): () => Promise<T> {
  const injector = inject(Injector);
  const network = inject(NetworkInfo);
  return async () => injector.get(await loadCodeOnceConnected(load, network));
}

/**
 * Loads a component when it is first wanted, for `*ngComponentOutlet`. Unlike `@defer`, it tries again after a failure:
 * when the connection is back, or when the component is wanted the next time. `onMissing` replaces the error handler.
 */
export function lateComponent(
  load: () => Promise<Type<unknown>>,
  isWanted: () => boolean,
  onMissing?: (failure: unknown) => void,
): Signal<Type<unknown> | null> {
  const errors = inject(ErrorHandler);
  const network = inject(NetworkInfo);
  const type = signal<Type<unknown> | null>(null);
  const tell = onMissing ?? ((failure: unknown) => errors.handleError(failure));
  let isComing = false;
  const fetch = () => {
    isComing = true;
    loadCodeOnceConnected(load, network, tell)
      .then((component) => type.set(component), tell)
      .finally(() => (isComing = false));
  };
  effect(() => {
    if (isWanted() && !isComing && !untracked(type)) fetch();
  });
  return type;
}

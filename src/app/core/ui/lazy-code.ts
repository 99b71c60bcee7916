import { ErrorHandler, Injector, type Signal, type Type, effect, inject, signal, untracked } from '@angular/core';
import { NetworkInfo } from '@platform/device-info';
import { NEVER, filter, firstValueFrom, merge, timer } from 'rxjs';

/**
 * Milliseconds between two attempts to load code in a network without internet access. Browsers don't report when
 * access returns.
 */
const PAUSE = 5000;

/** Error that stands for a lost connection. Like a failed request without an answer, it has the status 0. */
export const connectionFailure = { status: 0 };

/**
 * Sends a request to find out whether the app's host can be reached. The browser can't tell: it reports being online in
 * any network, and gives no reason when code fails to load.
 */
export async function canReachHost(network: NetworkInfo): Promise<boolean> {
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
    if (await canReachHost(network)) return load();
    throw connectionFailure;
  }
}

/**
 * Loads code, and waits for the connection if necessary. `onMissing` is called once if there is no connection. Rejects
 * if the host can be reached, but doesn't deliver the code.
 */
export async function loadCodeOnceConnected<T>(
  load: () => Promise<T>,
  network: NetworkInfo,
  onMissing?: (failure: unknown) => void,
): Promise<T> {
  try {
    return await loadCode(load, network);
  } catch (failure) {
    if (failure !== connectionFailure) throw failure;
    onMissing?.(failure);
  }
  const isBack = network.changes.pipe(filter(() => network.isOnline()));
  await firstValueFrom(merge(isBack, network.isOnline() ? timer(PAUSE) : NEVER));
  return loadCodeOnceConnected(load, network);
}

/**
 * Returns a function that loads a service for background work. If there is no connection, the function waits for it,
 * because no user would notice a failure and try again.
 */
export function injectWithConnection<T>(load: () => Promise<Type<T>>): () => Promise<T> {
  const injector = inject(Injector);
  const network = inject(NetworkInfo);
  return async () => injector.get(await loadCodeOnceConnected(load, network));
}

/**
 * Loads the code of a component for `*ngComponentOutlet` as soon as `isWanted` returns true. Unlike `@defer`, it tries
 * again after a failure: when the connection is back, or when the component is wanted the next time. Failures are
 * passed to `onMissing` or, by default, to the error handler.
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

import type { NetworkInfo } from '@platform/device-info';

/** As requests fail without a connection. */
export const unconnected = { status: 0 };

/**
 * Browsers call themselves online in any network, and say no reason when code doesn't come. Whether this network leads
 * anywhere, the app's own host tells.
 */
export async function reachesHost(network: NetworkInfo): Promise<boolean> {
  if (!network.isOnline()) return false;
  try {
    const { status } = await fetch(document.baseURI, { method: 'HEAD', cache: 'no-store' });
    // The service worker's word for a host that didn't answer.
    return status !== 504;
  } catch {
    return false;
  }
}

/** Loads code for a part of a page. What was lost on its way, though the host answers, is asked for once more. */
export async function codeFor<T>(load: () => Promise<T>, network: NetworkInfo): Promise<T> {
  try {
    return await load();
  } catch {
    if (await reachesHost(network)) return load();
    throw unconnected;
  }
}

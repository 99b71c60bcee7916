import { Injectable, inject } from '@angular/core';
import { SETTINGS } from '../settings';
import { parsedAddress } from './parsed-address';

/**
 * Purpose of an outside script. Each purpose has its own list of allowed origins, because a script can do everything
 * that the app can.
 */
export type ScriptPurpose = 'fingerprint' | 'webComponent';

/** Adds outside scripts to the page, but only from origins that the deployment allows. */
@Injectable({ providedIn: 'root' })
export class DynamicScriptLoaderService {
  private readonly settings = inject(SETTINGS);
  /** Scripts of remote components that are loading or have loaded, by address. */
  private readonly components = new Map<string, Promise<boolean>>();

  /**
   * Loads the script with which a payment gateway identifies the device. Resolves even if this fails, because the
   * payment can continue without it.
   */
  async load(url: string): Promise<{ loaded: boolean }[]> {
    return [await this.loadScript(url)];
  }

  async loadScript(url: string): Promise<{ loaded: boolean }> {
    return { loaded: this.isAllowed(url, 'fingerprint') && (await addScript(url)) };
  }

  /**
   * Loads the script of a remote component once, even if several callers request it. After a failure, the next call
   * tries again.
   */
  loadComponent(url: string, id: string): Promise<boolean> {
    if (!this.isAllowed(url, 'webComponent')) return Promise.resolve(false);
    const known = this.components.get(url);
    if (known) return known;
    const loading = addScript(url, id).then((isLoaded) => {
      if (!isLoaded) this.components.delete(url);
      return isLoaded;
    });
    this.components.set(url, loading);
    return loading;
  }

  private isAllowed(url: string, purpose: ScriptPurpose): boolean {
    const address = parsedAddress(url);
    if (!address) return false;
    if (purpose === 'fingerprint') return this.settings.allowedScriptOrigins.includes(address.origin);
    const isSafe = address.protocol === 'https:' || address.origin === window.location.origin;
    return isSafe && this.settings.webComponentScriptOrigins.includes(address.origin);
  }
}

/**
 * Loads scripts one after another. Their origins aren't checked, because the app itself sets their addresses. If a
 * script can't be loaded, resolves with false and skips the others.
 */
export async function loadScripts(addresses: readonly string[]): Promise<boolean> {
  for (const url of addresses) {
    if (!(await addScript(url))) return false;
  }
  return true;
}

function addScript(url: string, id = ''): Promise<boolean> {
  return new Promise((resolve) => {
    const script = document.createElement('script');
    if (id) script.id = id;
    script.src = url;
    script.onload = () => resolve(true);
    script.onerror = () => {
      script.remove();
      resolve(false);
    };
    document.head.append(script);
  });
}

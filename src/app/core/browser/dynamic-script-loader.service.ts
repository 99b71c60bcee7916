import { Injectable, inject } from '@angular/core';
import { SETTINGS } from '../settings';
import { parsedAddress } from './parsed-address';

/** What outside scripts are for: each use has its own list of origins. A script may do all that the app may. */
export type ScriptPurpose = 'fingerprint' | 'webComponent';

/** Adds outside scripts to the page, from the origins alone that the deployment names. */
@Injectable({ providedIn: 'root' })
export class DynamicScriptLoaderService {
  private readonly settings = inject(SETTINGS);
  /** By their addresses: those that are there, and those on their way. */
  private readonly components = new Map<string, Promise<boolean>>();

  /** Of a payment gateway. Resolves also when the script failed: a payment goes on without its fingerprint. */
  async load(url: string): Promise<{ loaded: boolean }[]> {
    return [await this.loadScript(url)];
  }

  async loadScript(url: string): Promise<{ loaded: boolean }> {
    return { loaded: this.isAllowed(url, 'fingerprint') && (await addScript(url)) };
  }

  /** Of a remote web component: once, however many ask for it. One that failed is fetched again by the next. */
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

/** Loads the app's own outside scripts one after another. A script that fails ends the chain: false. */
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

import { Injectable, inject } from '@angular/core';
import { SETTINGS } from '../settings';
import { parsedAddress } from './parsed-address';

/** Adds a payment gateway's device-fingerprint script to the page. */
@Injectable({ providedIn: 'root' })
export class DynamicScriptLoaderService {
  private readonly allowedOrigins = inject(SETTINGS).allowedScriptOrigins;

  /** Resolves also when the script failed: a payment goes on without its fingerprint. */
  async load(url: string): Promise<{ loaded: boolean }[]> {
    return [await this.loadScript(url)];
  }

  /** A script may do all that the app may, so it comes from the named origins alone. */
  async loadScript(url: string): Promise<{ loaded: boolean }> {
    const allowed = this.allowedOrigins.includes(parsedAddress(url)?.origin ?? '');
    return { loaded: allowed && (await addScript(url)) };
  }
}

/** Loads the app's own outside scripts one after another. A script that fails ends the chain: false. */
export async function loadScripts(addresses: readonly string[]): Promise<boolean> {
  for (const url of addresses) {
    if (!(await addScript(url))) return false;
  }
  return true;
}

function addScript(url: string): Promise<boolean> {
  return new Promise((resolve) => {
    const script = document.createElement('script');
    script.src = url;
    script.onload = () => resolve(true);
    script.onerror = () => resolve(false);
    document.head.append(script);
  });
}

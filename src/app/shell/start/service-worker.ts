import { type EnvironmentProviders, inject, isDevMode, makeEnvironmentProviders } from '@angular/core';
import { SwRegistrationOptions, provideServiceWorker } from '@angular/service-worker';
import { from } from 'rxjs';
import { SETTINGS } from '@core/settings';
import { FirstScreen } from './first-screen.service';

/**
 * Once the next pages are here, the worker fetches the rest of the app, one part at a time. So pages that
 * load lazily are at hand when they are opened, also without a connection.
 */
export function provideOfflineApp(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideServiceWorker('ngsw-worker.js'),
    { provide: SwRegistrationOptions, useFactory: registration },
  ]);
}

function registration(): SwRegistrationOptions {
  const { isBrowserBuild, countryCode } = inject(SETTINGS);
  const firstScreen = inject(FirstScreen);
  const enabled = isBrowserBuild === 'true' && 'serviceWorker' in navigator && !isDevMode();
  if (enabled) keepCopies(['settings.json', `assets/i18n/${countryCode.toLowerCase()}.json`]);
  return { enabled, registrationStrategy: () => from(firstScreen.nextPages) };
}

/**
 * On the first visit these came before the worker did. Asked for once more they pass through it, and a copy
 * stays for days without a connection.
 */
function keepCopies(addresses: string[]): void {
  const worker = navigator.serviceWorker;
  if (worker.controller) return;
  const ask = () => void Promise.allSettled(addresses.map((address) => fetch(address)));
  worker.addEventListener('controllerchange', ask, { once: true });
}

import { type EnvironmentProviders, inject, isDevMode, makeEnvironmentProviders } from '@angular/core';
import { SwRegistrationOptions, provideServiceWorker } from '@angular/service-worker';
import { from } from 'rxjs';
import { SETTINGS } from '@core/settings';
import { FirstScreen } from './first-screen.service';

/**
 * Registers the service worker once the pages that most users open next are cached. The worker then fetches the rest of
 * the app in the background, so that all pages open at once, and also without a connection.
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
 * Fetches the app's settings and texts again as soon as the service worker is active, because the browser loaded them
 * before that. The worker then caches them, so that the app can start without a connection.
 */
function keepCopies(addresses: string[]): void {
  const worker = navigator.serviceWorker;
  if (worker.controller) return;
  const ask = () => void Promise.allSettled(addresses.map((address) => fetch(address)));
  worker.addEventListener('controllerchange', ask, { once: true });
}

import { type EnvironmentProviders, type Provider, inject } from '@angular/core';
import { SwRegistrationOptions, provideServiceWorker } from '@angular/service-worker';
import { SETTINGS } from '@core/settings';
import { from } from 'rxjs';
import { FirstScreen } from './first-screen.service';

/**
 * The worker fetches the rest of the app, one part at a time, once the first screen can be used. Pages
 * that load lazily are so at hand when they are opened, also without a connection.
 */
export const serviceWorker: (Provider | EnvironmentProviders)[] = [
  provideServiceWorker('ngsw-worker.js'),
  {
    provide: SwRegistrationOptions,
    useFactory: (): SwRegistrationOptions => {
      const firstScreen = inject(FirstScreen);
      return {
        enabled: inject(SETTINGS).isBrowserBuild === 'true',
        registrationStrategy: () => from(firstScreen.usable),
      };
    },
  },
];

/**
 * On the first visit the settings and texts came before the worker did. Asked for once more, they pass
 * through it, and a copy for days without a connection stays.
 */
export function keepCopiesOf(addresses: readonly string[]): void {
  const worker = navigator.serviceWorker as ServiceWorkerContainer | undefined;
  if (!worker || worker.controller) return;
  const ask = () => Promise.allSettled(addresses.map((address) => fetch(address)));
  worker.addEventListener('controllerchange', ask, { once: true });
}

import { type EnvironmentProviders, makeEnvironmentProviders, provideAppInitializer } from '@angular/core';
import { AngularDelegate, ConfigToken, provideComponentInputBinding } from '@ionic/angular/common';
import { type IonicConfig, initialize } from '@ionic/core/components';

/**
 * As `provideIonicAngular`, which would put modals and popovers into the first load; ModalsService fetches
 * those when one is opened. (The class that it sets on the page stands in index.html.)
 */
export function provideIonic(config: IonicConfig = {}): EnvironmentProviders {
  return makeEnvironmentProviders([
    // Signal inputs of a component in a modal can't be set otherwise.
    { provide: ConfigToken, useValue: { useSetInputAPI: true } },
    provideAppInitializer(() => initialize(config)),
    provideComponentInputBinding(),
    AngularDelegate,
  ]);
}

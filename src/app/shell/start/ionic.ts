import { type EnvironmentProviders, makeEnvironmentProviders, provideAppInitializer } from '@angular/core';
import { AngularDelegate, ConfigToken, provideComponentInputBinding } from '@ionic/angular/common';
import { type IonicConfig, initialize } from '@ionic/core/components';

/**
 * Replaces `provideIonicAngular`, which would add modals and popovers to the first load. `ModalsService` fetches their
 * code when one is opened. The class that `provideIonicAngular` sets on the page is written in index.html.
 */
export function provideIonic(config: IonicConfig = {}): EnvironmentProviders {
  return makeEnvironmentProviders([
    // With this option, modals can set the signal inputs of the component that they show.
    { provide: ConfigToken, useValue: { useSetInputAPI: true } },
    provideAppInitializer(() => initialize(config)),
    provideComponentInputBinding(),
    AngularDelegate,
  ]);
}

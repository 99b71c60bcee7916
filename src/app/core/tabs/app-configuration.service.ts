import { Injectable, signal } from '@angular/core';
import type { AppConfiguration } from '../records/app-configuration';

/**
 * Holds the app configuration, which is loaded at the start and when the app is resumed. It is the same for all users.
 */
@Injectable({ providedIn: 'root' })
export class AppConfigurationService {
  readonly configApiData = signal<AppConfiguration | undefined>(undefined);

  /** Tells whether a feature flag is on. Undefined until the configuration has been loaded. */
  getConfigApiEnableStatusByKey(feature: string): boolean | undefined {
    const entry = this.configApiData()?.[feature] as { enable?: boolean } | null | undefined;
    return entry?.enable;
  }
}

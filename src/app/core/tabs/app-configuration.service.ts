import { Injectable, signal } from '@angular/core';
import type { AppConfiguration } from '../records/app-configuration';

/** The app configuration as the back end last gave it, at start or on a resume. It belongs to no user. */
@Injectable({ providedIn: 'root' })
export class AppConfigurationService {
  readonly configApiData = signal<AppConfiguration | undefined>(undefined);

  /** Whether a feature is switched on; nothing before the configuration is known. */
  getConfigApiEnableStatusByKey(feature: string): boolean | undefined {
    const entry = this.configApiData()?.[feature] as { enable?: boolean } | null | undefined;
    return entry?.enable;
  }
}

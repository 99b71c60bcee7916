import { Injectable, inject } from '@angular/core';
import type { AppConfiguration, VersionRules } from '../records/app-configuration';
import { LayoutService } from '../ui/layout.service';
import { BrowserService } from './browser.service';

/** The store from which the device has the app. */
@Injectable({ providedIn: 'root' })
export class AppStoreService {
  private readonly browser = inject(BrowserService);
  private readonly layout = inject(LayoutService);

  rulesOf({ version, ios_version: ios }: AppConfiguration): VersionRules | null | undefined {
    return this.layout.isIOS() && ios && typeof ios === 'object' ? ios : version;
  }

  /** Opens the app's page there. */
  async openPage(rules: VersionRules | null | undefined): Promise<void> {
    const page = this.layout.isIOS() ? rules?.ios_url : rules?.android_url;
    await this.browser.openBrowser(page, '', '_system');
  }
}

import { Injectable, inject } from '@angular/core';
import type { AppConfiguration, VersionRules } from '../records/app-configuration';
import { LayoutService } from '../ui/layout.service';
import { BrowserService } from './browser.service';

/** Finds and opens Kelda's page in the app store of the device. */
@Injectable({ providedIn: 'root' })
export class AppStoreService {
  private readonly browser = inject(BrowserService);
  private readonly layout = inject(LayoutService);

  rulesOf({ version, ios_version: ios }: AppConfiguration): VersionRules | null | undefined {
    // Some back ends write a record without fields as an empty list.
    return this.layout.isIOS() && ios && typeof ios === 'object' && !Array.isArray(ios) ? ios : version;
  }

  /** Returns the address of Kelda's page in the app store. */
  pageOf(rules: VersionRules | null | undefined): string | null | undefined {
    return this.layout.isIOS() ? rules?.ios_url : rules?.android_url;
  }

  async openPage(rules: VersionRules | null | undefined): Promise<void> {
    await this.browser.openBrowser(this.pageOf(rules), '', '_system');
  }
}

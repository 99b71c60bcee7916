import { Injectable, inject } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import { SETTINGS } from '@core/settings';
import { LayoutService } from '@core/ui/layout.service';

/** Opens the details of a widget: a page below its tab, or a page outside the app. */
@Injectable({ providedIn: 'root' })
export class DetailsService {
  private readonly country = inject(SETTINGS).countryCode;
  private readonly router = inject(Router);
  private readonly browser = inject(BrowserService);
  private readonly layout = inject(LayoutService);
  private readonly tracking = inject(TrackingService);

  /** Returns the path of the open page, without query and fragment. */
  currentPath(): string {
    return this.router.url.split(/[?#]/, 1)[0];
  }

  openPage(word: string, queryParams: Params = {}): Promise<boolean> {
    const page = this.router.parseUrl(`${this.currentPath()}/${word}`);
    page.queryParams = queryParams;
    return this.router.navigateByUrl(page);
  }

  /**
   * Opens a page outside the app. Resolves with true once the user has returned from the page, so that the widget can
   * load again. The web build, and device builds in Nicaragua, can't detect the return: they resolve with false at
   * once.
   */
  async openOutside(address: string, title: string): Promise<boolean> {
    if (this.layout.isPlatformBrowser()) {
      await this.browser.openBrowser(address, title, undefined, true);
      return false;
    }
    await this.browser.showBrowserUrlAlert(address);
    if (this.country === 'NI') {
      this.browser.openWebviewTermsConditions(address);
      return false;
    }
    return this.browser.openOnce(address, title);
  }

  trackOpening(flag: string, path: string): void {
    this.tracking.segmentTrack('Webview Clicked', { flag, webview_path: path, journey: 'webview' });
  }
}

/*
 * Turns the user's choice into a move inside the app or a visit to an outside page. Two handlers
 * send the navigator a route together with a hand-over object that carries the options for the
 * page it opens. The third reports the click first, then passes an address from the settings to
 * the browser service.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import { RouteNames } from '@core/names/routes';
import { SETTINGS } from '@core/settings';
import { addDocumentHandOver, addServicesHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';

/**
 * Offers users without accounts three ways to get one: linking all accounts of their identity document, linking a
 * single line, or buying a new line.
 */
@Component({
  selector: 'kelda-no-accounts',
  imports: [TranslatePipe],
  templateUrl: './no-accounts.component.html',
  styleUrl: './no-accounts.component.scss',
})
export class NoAccountsComponent {
  private readonly browser = inject(BrowserService);
  private readonly layout = inject(LayoutService);
  private readonly navigator = inject(NavigatorService);
  private readonly tracking = inject(TrackingService);
  private readonly settings = inject(SETTINGS);
  protected readonly newServiceUrl = this.settings.newMobileServiceUrl;
  /**
   * False if the settings have no script address, whether it is undefined or an empty string. It
   * is worked out once, when the component is created.
   */
  protected readonly canAddDocument = Boolean(this.settings.documentWebComponentScriptUrl);

  protected navigateToAddDocument(): void {
    const handOver = addDocumentHandOver.of({ isEmptyState: true, showSkip: false });
    // The handler returns without waiting for the navigation to end.
    void this.navigator.forward(`/${RouteNames.addDocument}`, handOver);
  }

  protected navigateToMovil(): void {
    void this.navigator.forward(`/${RouteNames.addServices}`, addServicesHandOver.of({ accountType: 'mobile' }));
  }

  protected openWebView(): void {
    // The event reports the same `newServiceUrl` that is opened below, so the two can't differ.
    const fields = {
      flag: 'mobile',
      billing_cycle: 'mobile',
      journey: 'links clicked',
      link_url: this.newServiceUrl,
    };
    this.tracking.segmentTrack('Link Clicked', fields);
    // The target depends on the platform: `_system` when the app runs in a browser, `_blank`
    // otherwise.
    void this.browser.openBrowser(this.newServiceUrl, '', this.layout.isPlatformBrowser() ? '_system' : '_blank');
  }
}

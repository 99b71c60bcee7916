/*
 * Starts a speed test on entering the page and follows its progress events until one of them
 * reports a result or a failure. Progress updates the status and percentage, a result becomes a
 * report, and a failure opens an alert that leads back. Labels and notes come from a configuration
 * that is loaded separately, so report values are joined with their labels only when both are
 * there. Leaving the page ends the subscription, and entering it again starts a new test.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslateService } from '@ngx-translate/core';
import type { SpeedTestProgress } from '@platform/network-tests';
import { Subscription, timeout } from 'rxjs';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import { NetworkConsentService } from '@core/network/network-consent.service';
import { NetworkTestsService } from '@core/network/network-tests.service';
import { AlertsService } from '@core/ui/alerts.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageTitles } from '@core/ui/page-titles';
import { PageService } from '@core/ui/page.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { pageAlerts } from '@shared/alert/page-alerts';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { OutlineComponent } from '@shared/outline/outline.component';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { detailPage } from '../detail-page';
import { screenText } from '../field-texts';
import { networkQualityHandOver } from './network-quality-hand-over';
import { speedReport, speedTestFailure, writtenTime } from './speed-report';

/** Milliseconds without progress after which a speed test counts as failed. */
const SILENCE = 60_000;

/** Runs a speed test each time the page is entered, and shows its report. */
@Component({
  selector: 'kelda-network-quality-details',
  imports: [AlertComponent, IonContent, NavigateWebBackComponent, OutlineComponent, WidgetCardComponent],
  templateUrl: './network-quality-details.component.html',
  styleUrl: './network-quality-details.component.scss',
})
export class NetworkQualityDetailsComponent implements ViewWillEnter, ViewWillLeave {
  private readonly alerts = inject(AlertsService);
  private readonly browser = inject(BrowserService);
  private readonly consent = inject(NetworkConsentService);
  private readonly alert = viewChild.required(AlertComponent);
  private readonly navigator = inject(NavigatorService);
  private readonly networkTests = inject(NetworkTestsService);
  private readonly page = inject(PageService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /**
   * Read once, when the component is created. Later loads reuse this object if there is one and
   * don't ask the back end.
   */
  private readonly handedOver = this.navigator.received(networkQualityHandOver)?.networkQualityDetails;
  /** Configuration of the speed test, handed over by the widget. After a reload it is requested from the back end. */
  protected readonly quality = widgetLoader({
    request: async () => this.handedOver ?? (await this.consent.getNetworkQualityDetails()),
  });
  private readonly config = computed(() => this.quality.answer()?.config);
  protected readonly title = computed(() => this.config()?.title?.value ?? '');
  protected readonly texts = computed(() => this.config()?.form?.speedTest);
  /**
   * Notes without a text to show are dropped, so the template gets no empty entries.
   */
  protected readonly notes = computed(() =>
    [this.texts()?.speedDisclaimer, this.texts()?.costDisclaimer]
      .map((note) => screenText(note, 'label'))
      .filter(Boolean),
  );

  protected readonly obstacle = this.networkTests.unavailableReason();
  protected readonly speedTestStatus = signal('');
  protected readonly downloadPercent = signal('');
  private readonly report = signal<{ values: ReturnType<typeof speedReport>; time: string } | undefined>(undefined);
  protected readonly time = computed(() => this.report()?.time);
  /**
   * Each measured value is paired with the configured field of the same name and kept only if that
   * field is shown. Until the configuration has arrived no field matches, and the list stays empty
   * even if the test is finished.
   */
  protected readonly reportDetails = computed(() =>
    this.report()
      ?.values.map(([field, value]) => ({ field: this.texts()?.[field], value }))
      .filter(({ field }) => field?.show)
      .map(({ field, value }) => ({ label: field?.label, value })),
  );
  protected readonly resultTitle = computed(() => screenText(this.texts()?.resultTitle, 'label'));
  protected readonly timeTitle = computed(() => screenText(this.texts()?.timeTitle, 'label'));

  /**
   * Subscription to the current test. It is undefined before the first test and if startTest
   * returns nothing.
   */
  private test?: Subscription;

  constructor() {
    pageAlerts(this.alert);
    detailPage(PageTitles.network_quality_details, this.title);
  }

  ionViewWillEnter(): void {
    this.startSpeedTest();
  }

  /** Ignores the rest of the speed test, because the plugin can't stop it. */
  ionViewWillLeave(): void {
    this.test?.unsubscribe();
  }

  protected acceptNetworkTermsLink(url: string | null | undefined): void {
    void this.browser.openTermsandConditions(url || undefined);
  }

  private startSpeedTest(): void {
    // Ends the subscription to an earlier test, so that its late events can't mix with those of
    // the new one.
    this.test?.unsubscribe();
    // The timeout covers the wait for the first event and each pause between two events, not the
    // whole test. Running out of time arrives as an error, like any other failure of the stream,
    // and is reported with an empty code. Unsubscribing stops the timer too, so no alert appears
    // after the page is left.
    this.test = this.networkTests
      .startTest()
      ?.pipe(timeout({ each: SILENCE }))
      .subscribe({
        next: (progress) => this.showProgress(progress),
        error: () => this.displaySpeedTestError(''),
      });
  }

  /**
   * Failures and results return early, because only the remaining events have a stage to
   * translate.
   */
  private showProgress(progress: SpeedTestProgress): void {
    if (progress.kind === 'failed') return void this.displaySpeedTestError(progress.code);
    if (progress.kind === 'finished') {
      // The time is that of the device's clock when the result arrives.
      this.report.set({ values: speedReport(progress.result), time: writtenTime(new Date()) });
      return this.track('Quality Measure Test Succeeded');
    }
    this.speedTestStatus.set(this.translate.instant(`SPEEDTEST.EVENT.${progress.stage}`));
    // Decimals are cut off, not rounded: 41.8 becomes "41%". A percentage of 0 or none at all
    // shows "---". Stages with another ending leave the last percentage in place.
    if (progress.stage.endsWith('_progress')) {
      this.downloadPercent.set(progress.percent ? `${Math.trunc(progress.percent)}%` : '---');
    }
  }

  /**
   * The failure is tracked before the alert opens, so it is recorded even if the user never
   * answers. The translated message serves both the event and the alert.
   */
  private async displaySpeedTestError(code: number | string): Promise<void> {
    const message = this.translate.instant(speedTestFailure(code));
    this.track('Quality Measure Test Failed', { error_id: code, error_message: message });
    const title = this.translate.instant('NETWORK_POPUP.ERROR_TITLE');
    await this.alerts.presentCustomAlert(title, message, [
      { text: this.translate.instant('NETWORK_POPUP.BACK'), handler: () => this.page.navigateBack() },
    ]);
  }

  private track(event: string, fields = {}): void {
    // The fields come last, so a caller could replace the journey by passing its own.
    this.tracking.segmentTrack(event, { journey: 'Quality Measurement', ...fields });
  }
}

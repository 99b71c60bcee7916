/*
 * Loads the user's consent state through a widget loader and derives the configuration, the
 * heading and the checkbox state from the answer. A click on the checkbox shows the new state at
 * once, sends it to the consent service, and then takes over the state that the service reports.
 * The speed test button leads to another page, which gets the loaded answer handed over. An
 * 'UPDATE_NETWORK_CARD' event makes the widget load its answer again.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslateService } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { BrowserService } from '@core/browser/browser.service';
import { DataEventsService } from '@core/events/data-events.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { getLabel } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import { NetworkConsentService, hasConsent } from '@core/network/network-consent.service';
import { NetworkTestsService } from '@core/network/network-tests.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { ownPageName } from '@core/ui/own-page';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { DetailsService } from '../details.service';
import { networkQualityHandOver } from './network-quality-hand-over';

/** Asks for consent to measure the mobile network, and offers a speed test. */
@Component({
  selector: 'kelda-network-quality',
  imports: [IonButton, WidgetCardComponent],
  templateUrl: './network-quality.component.html',
  styleUrl: './network-quality.component.scss',
})
export class NetworkQualityComponent {
  private readonly browser = inject(BrowserService);
  private readonly consent = inject(NetworkConsentService);
  private readonly details = inject(DetailsService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly pageName = ownPageName();

  protected readonly quality = widgetLoader({
    request: () => this.consent.getNetworkQualityDetails(),
    // One of the two parts is enough to keep the widget: without terms but with speedTest.show
    // true, the result is undefined. With neither, or without a configuration, it is 'hide'.
    noData: ({ config }) => (config?.form?.terms || config?.actions?.speedTest?.show ? undefined : 'hide'),
    onAnswer: (answer) => {
      this.isAccepted.set(hasConsent(answer));
      // Reads the signal that was set just before, so the order matters. The flag is only ever
      // switched on: if a later load finds the consent given, it stays true.
      if (!this.isAccepted()) this.acceptingFirstTime.set(true);
    },
  });
  protected readonly config = computed(() => this.quality.answer()?.config);
  protected readonly heading = computed(() => getLabel(this.config()?.title, 'Calidad de tu red'));
  protected readonly isAccepted = signal(false);
  /**
   * True if the user had not consented when the widget loaded. The checkbox then stays visible, so that they can
   * withdraw the consent again.
   */
  protected readonly acceptingFirstTime = signal(false);
  /**
   * Text that explains why this device can't run a speed test. The user can still consent on this device, because the
   * consent applies to all their devices.
   */
  protected readonly obstacle = inject(NetworkTestsService).unavailableReason();
  /**
   * True from a click on the checkbox until the outcome of the change has arrived, so that two
   * changes can't overlap.
   */
  private isChanging = false;

  constructor() {
    const events = inject(DataEventsService);
    // The filter drops falsy values, so the null that the handler writes to reset the event can't
    // start another load through this subscription. Without an argument, takeUntilDestroyed needs
    // an injection context, which the constructor provides.
    events
      .getDataEvent('UPDATE_NETWORK_CARD')
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(() => {
        events.setDataEvent('UPDATE_NETWORK_CARD', null);
        void this.quality.load();
      });
  }

  protected async onTermsAndConditonsClick(click: Event): Promise<void> {
    // Cancelling the click keeps the browser from toggling the checkbox while an earlier change is
    // still running.
    if (this.isChanging) return click.preventDefault();
    this.isChanging = true;
    // Computed before the signal changes, because the same value goes to the service. For example,
    // from false, isGiven is true and the screen shows true; if the outcome then has isAccepted
    // false, the signal returns to false.
    const isGiven = !this.isAccepted();
    this.isAccepted.set(isGiven);
    this.eventEmit.hideAlert();
    this.continueWithNetworkSegmentTrack('Quality Measure Authorization Clicked');
    const outcome = await this.loading.during('network-quality-1', () => this.consent.changeConsent(isGiven));
    this.isAccepted.set(outcome.isAccepted);
    this.isChanging = false;
    if (outcome.failure) this.handleAPIError(outcome.failure);
  }

  protected acceptNetworkTermsLink(url: string | null | undefined): void {
    this.continueWithNetworkSegmentTrack('Quality Measure Information Clicked');
    // An empty or null address is passed on as undefined.
    void this.browser.openTermsandConditions(url || undefined);
  }

  protected initiateSpeedTest(): void {
    this.continueWithNetworkSegmentTrack('Quality Measure Test Clicked');
    const handOver = networkQualityHandOver.of({ networkQualityDetails: this.quality.answer() });
    void this.navigator.forward(`${this.details.currentPath()}/${RouteNames.network_quality_details}`, handOver);
  }

  private handleAPIError(failure: unknown): void {
    this.eventEmit.showAlert(this.translate.instant(failureText(failure)), 'error', this.pageName);
  }

  private continueWithNetworkSegmentTrack(event: string): void {
    this.tracking.segmentTrack(event, { journey: 'Quality Measurement' });
  }
}

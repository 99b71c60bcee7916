/*
 * Shows whether the user has agreed to network measurement and lets them change it with a switch.
 * Each visit loads the consent details, and showConsent sets the switch and the background tests
 * from them. A change goes the other way: the switch moves first, the consent service sends the
 * choice, and its result decides the final position. Errors of a change appear in the page frame,
 * which is cleared before each change and on leaving.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { BrowserService } from '@core/browser/browser.service';
import { DataEventsService } from '@core/events/data-events.service';
import { isOffered } from '@core/format/values';
import { NetworkConsentService, hasConsent } from '@core/network/network-consent.service';
import { NetworkTestsService } from '@core/network/network-tests.service';
import type { MeasurementConfiguration } from '@core/records/network';
import { LoadingService } from '@core/ui/loading.service';
import { PageTitles } from '@core/ui/page-titles';
import { connectionNotice } from '@shared/alert/page-alerts';
import { pageContent } from '@shared/alert/page-content';
import { ProfileMenuService } from '@shared/header/profile-menu.service';
import { OutlineComponent } from '@shared/outline/outline.component';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { SwitchComponent } from './switch.component';

/** Page for the consent to measure the mobile network on the user's device. */
@Component({
  selector: 'kelda-privacy',
  imports: [OutlineComponent, PageFrameComponent, SwitchComponent, TranslatePipe],
  templateUrl: './privacy.component.html',
})
export class PrivacyComponent implements ViewWillEnter, ViewWillLeave {
  private readonly browser = inject(BrowserService);
  private readonly consent = inject(NetworkConsentService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly loading = inject(LoadingService);
  private readonly networkTests = inject(NetworkTestsService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);
  protected readonly menu = inject(ProfileMenuService);

  protected readonly isOffered = isOffered;
  protected readonly titleHeader = PageTitles.privacidad;
  protected readonly reading = pageContent(
    this.frame,
    async () => {
      const answer = await this.consent.getPrivacyDetails();
      // An answer without config has no texts to show, so it is turned into a failure. An empty
      // answer is not an error here and is passed on as it is.
      if (answer && !answer.config) throw new Error('The answer has no texts');
      return answer;
    },
    (answer) => this.showConsent(answer),
  );
  /**
   * Undefined until an answer with texts has been loaded, so the template has to allow for that.
   */
  protected readonly config = computed(() => this.reading.content()?.config);
  /**
   * Position of the switch. While a change runs, it holds the user's choice, which the back end
   * may not have accepted yet.
   */
  protected readonly isAccepted = signal(false);
  protected readonly isChanging = signal(false);

  constructor() {
    connectionNotice(this.frame);
    // Tracked once for each instance of the page, not on each visit, because Ionic can show the
    // same instance again.
    this.track('Quality Measure Card Loaded');
  }

  ionViewWillEnter(): void {
    // Load the user's consent to the network measurement on each visit, because they may have changed it in the network
    // widget.
    void this.reading.load();
  }

  ionViewWillLeave(): void {
    this.frame().hideAlert();
  }

  protected async callUserPermissionApi(isGiven: boolean): Promise<void> {
    // Show the choice at once. If the user turns the switch on and the service then reports
    // isAccepted as false, the signal goes from true to false and the switch moves back.
    this.isAccepted.set(isGiven);
    this.isChanging.set(true);
    this.frame().hideAlert();
    this.track('Quality Measure Authorization Clicked', { confirmation: isGiven ? 'Yes' : 'No' });
    // The service is expected to report a failure as part of its result. If it rejected instead,
    // the steps below would be skipped and isChanging would stay true.
    const { isAccepted, failure } = await this.loading.during('privacy-2', () => this.consent.changeConsent(isGiven));
    this.isAccepted.set(isAccepted);
    this.isChanging.set(false);
    // Sent after a failed change too, so whatever listens to this event cannot rely on the consent
    // being different.
    this.dataEvents.setDataEvent('UPDATE_NETWORK_CARD', true);
    if (failure) this.alertOnError(failure);
  }

  protected goToInformationLink(url: string | null | undefined): void {
    this.track('Quality Measure Information Clicked');
    // A missing link is passed on as an empty string, after the click has been tracked.
    void this.browser.openBrowser(url ?? '', this.titleHeader);
  }

  private showConsent(answer: MeasurementConfiguration): void {
    this.isAccepted.set(hasConsent(answer));
    // Reads the signal that the line above has just set, so the order matters. This happens for
    // each loaded answer, which brings the background tests in line with a consent changed
    // elsewhere.
    this.networkTests.restoreBackgroundTests(this.isAccepted());
  }

  private alertOnError(failure: unknown): void {
    this.frame().show('error', this.translate.instant(failureText(failure)));
  }

  /**
   * Adds the journey to each event. With { confirmation: 'Yes' } both fields are sent, and without
   * a second argument only the journey.
   */
  private track(event: string, answer: { confirmation?: 'Yes' | 'No' } = {}): void {
    this.tracking.segmentTrack(event, { journey: 'Quality Measurement', ...answer });
  }
}

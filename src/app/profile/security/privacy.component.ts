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
import { ReadingService } from '@core/ui/reading.service';
import { PageTitles } from '@core/ui/page-titles';
import { ProfileMenuService } from '@shared/header/profile-menu.service';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { SwitchComponent } from './switch.component';

/** The consent to measure the mobile network on the user's device. */
@Component({
  selector: 'kelda-privacy',
  imports: [PageFrameComponent, SwitchComponent, TranslatePipe],
  templateUrl: './privacy.component.html',
})
export class PrivacyComponent implements ViewWillEnter, ViewWillLeave {
  private readonly browser = inject(BrowserService);
  private readonly consent = inject(NetworkConsentService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly loading = inject(LoadingService);
  private readonly reading = inject(ReadingService);
  private readonly networkTests = inject(NetworkTestsService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);
  protected readonly menu = inject(ProfileMenuService);

  protected readonly isOffered = isOffered;
  protected readonly titleHeader = PageTitles.privacidad;
  private readonly privacyData = signal<MeasurementConfiguration | undefined>(undefined);
  protected readonly config = computed(() => this.privacyData()?.config);
  protected readonly hasFailed = signal(false);
  protected readonly isAccepted = signal(false);
  protected readonly isChanging = signal(false);

  constructor() {
    this.track('Quality Measure Card Loaded');
  }

  ionViewWillEnter(): void {
    // It may have been changed on the network card since.
    void this.getPrivacyDetails();
  }

  ionViewWillLeave(): void {
    this.frame().hideAlert();
  }

  protected async getPrivacyDetails(): Promise<void> {
    this.frame().hideAlert();
    this.hasFailed.set(false);
    try {
      const answer = await this.reading.during(() => this.consent.getPrivacyDetails());
      if (!answer) return;
      if (!answer.config) throw new Error('The answer has no texts');
      this.privacyData.set(answer);
      this.isAccepted.set(hasConsent(answer));
      this.networkTests.keepBackgroundTests(this.isAccepted());
    } catch (failure) {
      this.hasFailed.set(true);
      this.alertOnError(failure);
    }
  }

  protected async callUserPermissionApi(isGiven: boolean): Promise<void> {
    this.isAccepted.set(isGiven);
    this.isChanging.set(true);
    this.frame().hideAlert();
    this.track('Quality Measure Authorization Clicked', { confirmation: isGiven ? 'Yes' : 'No' });
    const { isAccepted, failure } = await this.loading.during('privacy-2', () => this.consent.changeConsent(isGiven));
    this.isAccepted.set(isAccepted);
    this.isChanging.set(false);
    this.dataEvents.setDataEvent('UPDATE_NETWORK_CARD', true);
    if (failure) this.alertOnError(failure);
  }

  protected goToInformationLink(url: string | null | undefined): void {
    this.track('Quality Measure Information Clicked');
    void this.browser.openBrowser(url ?? '', this.titleHeader);
  }

  private alertOnError(failure: unknown): void {
    this.frame().show('error', this.translate.instant(failureText(failure)));
  }

  private track(event: string, answer: { confirmation?: 'Yes' | 'No' } = {}): void {
    this.tracking.segmentTrack(event, { journey: 'Quality Measurement', ...answer });
  }
}

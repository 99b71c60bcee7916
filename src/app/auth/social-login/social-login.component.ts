import { Component, computed, inject, input, output } from '@angular/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { getJourneyForSegmentTrack } from '@core/analytics/journeys';
import { BrowserService } from '@core/browser/browser.service';
import type { LoginTemplate } from '@core/records/login-template';

/** Ends the sign-in pages: the way to sign up, and the terms. */
@Component({
  selector: 'kelda-social-login',
  templateUrl: './social-login.component.html',
  styleUrl: './social-login.component.scss',
})
export class SocialLoginComponent {
  private readonly browser = inject(BrowserService);
  private readonly tracking = inject(TrackingService);

  readonly templateData = input<LoginTemplate>();
  readonly showTermsAndCondition = input(true);
  readonly signupClicked = output();

  protected readonly registration = computed(() => this.templateData()?.config?.actions?.registration);
  protected readonly terms = computed(() =>
    this.showTermsAndCondition() ? this.templateData()?.config?.actions?.termsandconditions : undefined,
  );

  protected onSignupClicked(): void {
    this.tracking.segmentTrack('Registration Clicked', [getJourneyForSegmentTrack('registration')]);
    this.signupClicked.emit();
  }

  protected openTermsandConditions(url: string | null | undefined): void {
    void this.browser.openTermsandConditions(url || undefined);
  }
}

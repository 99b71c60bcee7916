/*
 * Leads on to the sign-up, taking along any e-mail address that was handed to this page, or back
 * to the page before it.
 */
import { Component, inject } from '@angular/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { RouteNames } from '@core/names/routes';
import { signUpHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';

/** Welcome page with buttons for signing up and signing in. */
@Component({
  selector: 'kelda-landing',
  templateUrl: './landing.component.html',
  styleUrl: './landing.component.scss',
})
export class LandingComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(PageService);
  private readonly tracking = inject(TrackingService);
  /**
   * Read once when the page is built. Without a hand-over, the sign-up receives an empty address.
   */
  private readonly currentEmail = this.navigator.received(signUpHandOver)?.email ?? '';

  protected goToSignupPage(): void {
    this.tracking.segmentTrack('Registration Clicked', { journey: 'registration' });
    void this.navigator.forward(`/${RouteNames.signup}`, signUpHandOver.of({ email: this.currentEmail }));
  }

  protected goToLoginPage(): void {
    // Opens no route of its own, so the target depends on where the user came from.
    this.page.navigateBack();
  }
}

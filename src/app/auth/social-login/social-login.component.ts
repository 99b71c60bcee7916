/*
 * Shows the provider buttons, the sign-up link and the terms as the login template and the
 * settings allow. The computed values follow the template input, so the parts appear once it
 * arrives. A click is recorded and tracked here and then passed to the parent as an output; the
 * sign-in itself isn't started here.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import type { LoginTemplate } from '@core/records/login-template';
import { SignInRecordService } from '@core/session/sign-in-record.service';
import { SETTINGS } from '@core/settings';
import type { SocialProvider } from '@platform/social-accounts';

/** Lower part of the sign-in pages: the buttons for Google and Facebook, the link to sign up, and the terms. */
@Component({
  selector: 'kelda-social-login',
  templateUrl: './social-login.component.html',
  styleUrl: './social-login.component.scss',
  imports: [TranslatePipe],
})
export class SocialLoginComponent {
  private readonly browser = inject(BrowserService);
  private readonly record = inject(SignInRecordService);
  private readonly tracking = inject(TrackingService);
  private readonly settings = inject(SETTINGS);
  /**
   * Whether to offer the sign-in with Google and Facebook here. In countries with Auth0, Auth0's page offers it
   * instead.
   */
  private readonly enableSocialLogin =
    this.settings.enableSocialLogin !== 'false' && this.settings.auth0Enabled !== 'true';

  /**
   * Undefined until the parent has a template. The optional chaining below then gives no
   * providers, no registration and no terms.
   */
  readonly templateData = input<LoginTemplate>();
  readonly showTermsAndCondition = input(true);
  readonly googleLoginClicked = output();
  readonly facebookLoginClicked = output();
  readonly signupClicked = output();

  protected readonly social = computed(() => this.templateData()?.config?.actions?.social);
  /**
   * If social sign-in is off or the template has no social part, the empty object leaves both show
   * fields undefined, and the filter removes both buttons. With only google.show set to true, the
   * list holds just Google. An empty icon text also falls back to the bundled image, because || is
   * used and not ??.
   */
  protected readonly providers = computed(() => {
    const { google, facebook } = (this.enableSocialLogin && this.social()) || {};
    return [
      {
        name: 'google',
        show: google?.show,
        icon: google?.icon || 'assets/imgs/google.png',
        choose: () => this.onGoogleLoginClick(),
      },
      {
        name: 'facebook',
        show: facebook?.show,
        icon: facebook?.icon || 'assets/imgs/facebook.png',
        choose: () => this.onFacebookLoginClick(),
      },
    ].filter(({ show }) => show);
  });

  protected readonly registration = computed(() => this.templateData()?.config?.actions?.registration);
  protected readonly terms = computed(() =>
    this.showTermsAndCondition() ? this.templateData()?.config?.actions?.termsandconditions : undefined,
  );

  private onGoogleLoginClick(): void {
    // Recorded before the output is emitted, because emit runs the parent's handler synchronously,
    // and that handler may already start the sign-in.
    this.recordAttempt('google');
    this.googleLoginClicked.emit();
  }

  private onFacebookLoginClick(): void {
    this.recordAttempt('facebook');
    this.facebookLoginClicked.emit();
  }

  private recordAttempt(provider: SocialProvider): void {
    // Records the attempt and not a success: the user can still cancel at the provider.
    this.record.setAuthenticationProvider('social', provider);
    this.tracking.segmentTrack('Login Attempted', { journey: 'login' });
  }

  protected onSignupClicked(): void {
    this.tracking.segmentTrack('Registration Clicked', { journey: 'registration' });
    this.signupClicked.emit();
  }

  protected openTermsandConditions(url: string | null | undefined): void {
    // The template may give null or an empty text. Both become undefined, which is the same as a
    // call without an address.
    void this.browser.openTermsandConditions(url || undefined);
  }
}

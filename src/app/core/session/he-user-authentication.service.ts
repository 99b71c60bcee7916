import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getErrorSegmentObject } from '../analytics/failure-fields';
import { TrackingService } from '../analytics/tracking.service';
import { type HeaderCheck, IdentityApiService } from '../api/identity-api.service';
import { EventsService } from '../events/events.service';
import { statusOf } from '../format/values';
import { countryRules } from '../names/countries';
import { SignInPages } from '../names/routes';
import type { IdentityResponse, SessionTokens } from '../records/identity';
import { SETTINGS } from '../settings';
import { AlertsService } from '../ui/alerts.service';
import { LoadingService } from '../ui/loading.service';
import { Auth0SignInService } from './auth0-sign-in.service';
import { SignInWayService } from '../state/sign-in-way.service';
import { expectHeReturn } from './he-return';
import { LineSessionService } from './line-session.service';
import { SignInRecordService } from './sign-in-record.service';
import { TokensService } from './tokens.service';

const JOURNEY = { journey: 'login' };
const NO_ANSWER = 'HE Headers Validate API no proper response';
const CHECK_FAILED = 'HE Headers Validate API failed';
const NO_SESSION = 'HE Temporary Credentials API no proper response';

type TokenAnswer = IdentityResponse<SessionTokens>;

/** Thrown if header enrichment fails. The message names the failed step for analytics. */
class NotRecognised extends Error {}

/**
 * Signs users in without a password by header enrichment: the operator's mobile network recognises their line. If it
 * doesn't, the user signs in with a one-time code.
 */
@Injectable({ providedIn: 'root' })
export class HeUserAuthenticationService {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(IdentityApiService);
  private readonly auth0 = inject(Auth0SignInService);
  private readonly events = inject(EventsService);
  private readonly signInWay = inject(SignInWayService);
  private readonly lineSession = inject(LineSessionService);
  private readonly loading = inject(LoadingService);
  private readonly navigation = inject(NavController);
  private readonly record = inject(SignInRecordService);
  private readonly settings = inject(SETTINGS);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);

  /** Starts the sign-in by phone number, in the way that the country and the platform use. */
  async goToPhoneLogin(): Promise<void> {
    const { countryCode, isBrowserBuild } = this.settings;
    this.signInWay.beginSession();
    const { lineSignIn } = countryRules[countryCode];
    if (isBrowserBuild === 'true' && lineSignIn === 'host') return this.leaveForHost();
    if (this.tokens.validateAuth0HEEnabledUnaraCountries()) {
      this.record.trackMethodSelected(undefined, 'norvoId');
      return this.auth0.auth0Login();
    }
    if (lineSignIn === 'typedCode') {
      this.record.trackMethodSelected(undefined, 'norvoId');
      return this.signInByCode();
    }
    await this.signInByHeader();
  }

  /**
   * Starts the sign-in by header enrichment that a deep link requests. If the country uses Auth0 for it, Auth0's page
   * recognises the line on the web, and the app itself on a device. Otherwise continues as `goToPhoneLogin` does.
   */
  async signInByLink(): Promise<void> {
    if (!this.tokens.validateAuth0HEEnabledUnaraCountries()) return this.goToPhoneLogin();
    if (this.settings.isBrowserBuild !== 'true') return this.signInByHeader();
    await this.auth0.auth0Login('he');
  }

  /**
   * Continues after the header-enrichment host has sent the user back, with a code if it recognised the line. Call it
   * only after `acceptHeReturn` has accepted the answer.
   */
  async handleReturn(code?: string): Promise<void> {
    this.record.setAuthenticationProvider('he', 'norvoId', 'newSession');
    await (code ? this.signIn(async () => ({ code })) : this.continueOTPFlow(''));
  }

  private async signInByHeader(): Promise<void> {
    this.record.setAuthenticationProvider('he');
    this.tracking.segmentTrackWithAccountDetails('Login Attempted', JOURNEY);
    await this.signIn(() => this.checkHeader());
  }

  private leaveForHost(): void {
    // Stay in the app while offline, because the browser's own error page has no way back to it.
    if (!navigator.onLine) return this.events.publish('ott_login_failure', 'OFFLINE_SCREEN.TITLE');
    const { heServerUrl, heClientId, heRedirectUrl } = this.settings;
    this.record.setAuthenticationProvider('he', 'norvoId', 'newSession');
    expectHeReturn();
    this.loading.showLoading('login-methods-2');
    // Hide the overlay as the page is left, because the browser may show the page unchanged when the user goes back.
    window.addEventListener('pagehide', () => this.loading.hideLoading(), { once: true });
    const query = `client_id=${heClientId}&redirect_uri=${heRedirectUrl}&prompt=none&scope=openid%20mobileid&response_type=code`;
    window.location.assign(`${heServerUrl}/oauth/v2/authorize?${query}`);
  }

  private async checkHeader(): Promise<HeaderCheck> {
    const answer = await this.api.checkHeaderValidity().catch((failure) => {
      throw new NotRecognised(CHECK_FAILED, { cause: failure });
    });
    if (!answer) throw new NotRecognised(NO_ANSWER);
    return answer;
  }

  private async signIn(recognise: () => Promise<HeaderCheck>): Promise<void> {
    const outcome = await this.loading.during('he-1', () => this.trySignIn(recognise));
    if (outcome === 'known by e-mail') await this.offerEmailSignIn();
  }

  private async trySignIn(recognise: () => Promise<HeaderCheck>): Promise<'known by e-mail' | void> {
    try {
      const line = await recognise().finally(() => this.record.trackMethodSelected('he', 'norvoId'));
      const answer = await this.generateCredentials(line);
      if (isKnownByEmail(answer)) return 'known by e-mail';
      if (!answer?.body?.IdToken) throw new NotRecognised(NO_SESSION);
      await this.lineSession.store(answer.body, 'HE');
    } catch (failure) {
      const isStep = failure instanceof NotRecognised;
      return this.continueOTPFlow(isStep ? failure.message : '', isStep ? failure.cause : failure);
    }
    await this.lineSession.openDashboard();
  }

  private async generateCredentials(line: HeaderCheck): Promise<TokenAnswer | undefined> {
    if (!line.hash && !line.code) throw new NotRecognised(NO_SESSION);
    return this.api.generateHECredentials(line).catch((failure) => {
      if (isKnownByEmail(failure.error)) return failure.error;
      throw failure;
    });
  }

  private async offerEmailSignIn(): Promise<void> {
    const open = () => void this.navigation.navigateForward(SignInPages.userName);
    await this.alerts.presentCustomAlert(
      '',
      'Hemos encontrado una cuenta registrada con tu número de teléfono.',
      [{ text: 'INGRESAR CON CORREO', role: 'cancel', handler: open }],
      'buy-alert',
    );
  }

  private async continueOTPFlow(message: string, failure?: unknown): Promise<void> {
    this.tracking.segmentTrackWithAccountDetails('Login Failed', {
      ...getErrorSegmentObject(failure),
      error_message: message,
      ...JOURNEY,
    });
    await this.signInByCode();
  }

  private async signInByCode(): Promise<void> {
    if (this.tokens.validateAuth0UnaraCountries()) await this.auth0.auth0Login();
    else await this.navigation.navigateForward(SignInPages.phone);
  }
}

/** Tells whether the line belongs to a user who signs in with an e-mail address. */
function isKnownByEmail(answer: IdentityResponse | undefined): boolean {
  return statusOf(answer)?.code === 'HE-OTP-LOGIN:ERR1';
}

import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { DataEventsService } from '@core/events/data-events.service';
import { RouteNames, SignInPages } from '@core/names/routes';
import { Auth0Client, SIGN_IN_EXPIRED } from '@core/session/auth0-client';
import { Auth0SignInService } from '@core/session/auth0-sign-in.service';
import { CLOCK_TEXT, DeviceClockService, isRefusedForItsTime } from '@core/session/device-clock.service';
import { SessionEndService } from '@core/session/session-end.service';
import { SETTINGS } from '@core/settings';
import {
  audience,
  auth0DeviceErrorToTriggerLogout,
  auth0Error,
  connectionType,
  idToken,
  registrationTriggered,
} from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { emailVerificationHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';

/** Signs users in and up from the page of sign-in methods, in countries that use Auth0. */
@Injectable({ providedIn: 'root' })
export class Auth0EntryService {
  private readonly alerts = inject(AlertsService);
  private readonly client = inject(Auth0Client);
  private readonly clock = inject(DeviceClockService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly settings = inject(SETTINGS);
  private readonly signIn = inject(Auth0SignInService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly onWeb = this.settings.isBrowserBuild === 'true';

  login(): Promise<void> {
    return this.signIn.auth0Login();
  }

  /**
   * Opens the registration. If a sign-in has failed before, Auth0 still has a session: ends it first, and the page
   * calls `continueSignUp` after the logout.
   */
  async signUp(): Promise<void> {
    const failed = this.onWeb ? auth0Error : auth0DeviceErrorToTriggerLogout;
    if (!failed.get()) return this.continueSignUp();
    failed.remove();
    registrationTriggered.set('true');
    await this.sessionEnd.logout();
  }

  async continueSignUp(): Promise<void> {
    registrationTriggered.remove();
    await this.signIn.auth0Login('signup');
  }

  /** Handles the return from Auth0's sign-in page: opens the session, or shows the failure. */
  async handleReturn(): Promise<void> {
    const isOtherClient = idToken.get() && audience.get() && audience.get() !== this.settings.AUTH0_CLIENT_ID;
    if (!this.onWeb || isOtherClient || connectionType.get() === 'magic-link-authentication') return;
    const failure = this.client.returnFailure();
    this.client.returnFailure.set(undefined);
    if (failure === SIGN_IN_EXPIRED) return this.login();
    if (failure) {
      auth0Error.set(failure);
      this.dataEvents.setDataEvent('SHOW_AUTH0_LOGIN_ERROR', failure);
    }
    await this.signIn.validateWebAuthSession();
  }

  /**
   * Shows in an alert why a sign-in at Auth0 failed. Used if the browser still has an earlier session, because the app
   * then continues it instead of showing the sign-in page.
   */
  async explainFailure(): Promise<void> {
    const failure = this.client.returnFailure();
    this.client.returnFailure.set(undefined);
    const reason = failure && (await this.textOfFailure(failure));
    if (!reason) return;
    const session = 'Sigue abierta la sesión que ya había en este navegador.';
    await this.alerts.presentCustomAlert(this.translate.instant(reason), session, [{ text: 'OK' }]);
  }

  /**
   * Returns the error that the page shows, as a text or a translation key. Returns undefined if another page opens
   * instead.
   */
  async textOfFailure(message: string): Promise<string | undefined> {
    if (message === 'OFFLINE_SCREEN.TITLE') return message;
    this.tracking.segmentTrack('Server Response Failed', { error_id: message, error_event: 'auth0_authentication' });
    if (isRefusedForItsTime({ message })) {
      this.clock.setInvalidSignatureTrack();
      return CLOCK_TEXT;
    }
    if (message !== 'LOGIN:ERR1') return 'AUTH.LOGIN_ERROR';
    // The page about the confirmation mail opens only if nobody is signed in.
    if (idToken.get()) return 'Tu ingreso no ha sido posible porque aún no has validado tu correo electrónico.';
    const verification = `${SignInPages.userName}/${RouteNames.emailVerification}`;
    await this.navigator.forward(verification, emailVerificationHandOver.of({}));
    return undefined;
  }
}

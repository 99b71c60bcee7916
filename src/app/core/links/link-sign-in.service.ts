import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { filter, firstValueFrom } from 'rxjs';
import { failureText } from '../api/failure-text';
import { IdentityApiService } from '../api/identity-api.service';
import { RefusedInAnswer, isRefusal, requireNotRefused } from '../api/verdict';
import { EventsService } from '../events/events.service';
import { SignInPages } from '../names/routes';
import { AuthUserService } from '../session/auth-user.service';
import { DeviceIdentityService } from '../state/device-identity.service';
import { decodeIdToken } from '../state/id-token';
import { RenewalMethods } from '../session/renewal-methods.service';
import { SessionEndService } from '../session/session-end.service';
import { SignInRecordService } from '../session/sign-in-record.service';
import { isTokenExpired } from '../session/token-expiry';
import { SETTINGS } from '../settings';
import { idToken, userType } from '../storage/stored-keys';
import { AlertsService } from '../ui/alerts.service';
import { NavigatorService } from '../ui/navigator.service';

/** One-time token with which a deep link signs a user in. It is kept in memory only, until it is sent. */
export interface LinkToken {
  readonly username: string;
  readonly ott: string;
  /** True if the user requested the link themselves. They then stay signed in on this device. */
  readonly isRemembered: boolean;
}

/** Signs a user in with the one-time token of a link. */
@Injectable({ providedIn: 'root' })
export class LinkSignInService {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(IdentityApiService);
  private readonly authUser = inject(AuthUserService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly device = inject(DeviceIdentityService);
  private readonly events = inject(EventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly record = inject(SignInRecordService);
  private readonly renewals = inject(RenewalMethods);
  private readonly router = inject(Router);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly translate = inject(TranslateService);

  /**
   * Tells whether a link may open a session now. Anybody can write a link, so it never replaces a session that the user
   * opened in another way. It may replace a session that another link opened for one visit, because the operator's
   * agents open the links of one customer after another.
   */
  async maySignIn(): Promise<boolean> {
    return !idToken.get() || (userType.get() === 'ott' && !(await this.renewals.forSession()));
  }

  /**
   * Opens a session with the token. An older session ends only after the back end has accepted the token. Rejects if
   * the back end refuses the token.
   */
  async signIn({ username, ott, isRemembered }: LinkToken): Promise<void> {
    const request = this.api.loginWithOTT({
      username,
      country: this.country,
      ott,
      trace: this.device.getTraceObject('', username.includes('@') ? 'email' : 'phone'),
      ...(isRemembered && { device: { id: this.device.getDeviceId(), remember: true } }),
    });
    const answer = requireNotRefused(await request);
    if (!answer || !decodeIdToken(answer.body?.IdToken)) throw new RefusedInAnswer(answer ?? {});
    if (idToken.get()) await this.endCurrentSession();
    this.record.setAuthenticationProvider('ott', 'norvoId');
    await this.authUser.handleLoginSuccess(answer, 'ott', 'link');
  }

  /** Shows why the sign-in by a link failed: on the sign-in page, or as an alert if another session is open. */
  async showFailure(failure: unknown): Promise<void> {
    await this.untilFirstPage();
    const isUsedUp = isRefusal(failure);
    if (!idToken.get()) {
      await this.navigator.root(SignInPages.methods);
      return this.events.publish('ott_login_failure', isUsedUp ? 'LOGIN.OTT_ERROR' : failureText(failure));
    }
    // Show no alert if the open session has expired, because `SessionExpiry` informs the user about that.
    if (isTokenExpired()) return;
    const text = isUsedUp
      ? 'El enlace ya no es válido. Sigues en la cuenta que tenías abierta.'
      : this.translate.instant(failureText(failure));
    await this.alerts.presentCustomAlert('', text, [{ text: 'ENTENDIDO' }]);
  }

  /** Waits until the app's first page is open, because that page would replace any page that opens earlier. */
  async untilFirstPage(): Promise<void> {
    if (this.router.navigated) return;
    await firstValueFrom(this.router.events.pipe(filter((event) => event instanceof NavigationEnd)));
  }

  /** Ends the previous user's session and removes their data from storage, memory and the open page. */
  private async endCurrentSession(): Promise<void> {
    await this.sessionEnd.clearSession({ sessionExpired: true, signsInAnew: true });
    if (idToken.get()) throw new Error('The former session could not be ended');
    await this.navigator.root(SignInPages.methods);
  }
}

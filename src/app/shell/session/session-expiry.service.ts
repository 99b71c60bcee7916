import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { SessionNoticeName } from '@core/events/bus-messages';
import { DeepLinkService } from '@core/links/deep-link.service';
import { LoginPagePaths, decodedPath } from '@core/names/routes';
import { SessionState } from '@core/state/session-state';
import { DeviceClockService } from '@core/session/device-clock.service';
import { MenuService } from '@core/session/menu.service';
import { entersPassword, isInPasswordFlow } from '@core/session/password-flow';
import { RefreshTokenHandlerService } from '@core/session/refresh-token-handler.service';
import { SessionEndService } from '@core/session/session-end.service';
import { SetPasswordService } from '@core/session/set-password.service';
import { TokensService } from '@core/session/tokens.service';
import { hasPassword, idToken } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { NetworkInfo } from '@platform/device-info';
import { RELOAD_PAGE } from '../start/chunk-load-error-handler';
import { type SessionNotice, notices } from './session-notices';

/**
 * Milliseconds for which two messages aren't shown again after the user has closed them: that a server error prevented
 * the renewal of the session, and that the device's clock is wrong. Pages also send requests by themselves, and each
 * would show the message again.
 */
const QUIET_TIME = 60_000;

/** Tells the user why their session can't continue, and does what they choose, such as trying again. */
@Injectable({ providedIn: 'root' })
export class SessionExpiry {
  private readonly alerts = inject(AlertsService);
  private readonly clock = inject(DeviceClockService);
  private readonly deepLinks = inject(DeepLinkService);
  private readonly loading = inject(LoadingService);
  private readonly location = inject(Location);
  private readonly menu = inject(MenuService);
  private readonly network = inject(NetworkInfo);
  private readonly refreshTokenHandler = inject(RefreshTokenHandlerService);
  private readonly reloadPage = inject(RELOAD_PAGE);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly setPassword = inject(SetPasswordService);
  private readonly tokens = inject(TokensService);
  private readonly translate = inject(TranslateService);

  /** Id token of the session for which a message is open. It prevents a second message about the same session. */
  private readonly noticeShownFor = inject(SessionState).value<string>();
  /**
   * Times at which the user closed messages about the session. They are from `performance.now()`, because the device's
   * clock may be wrong.
   */
  private readonly readAt: Partial<Record<SessionNoticeName, number>> = {};

  async handle(notice: SessionNotice): Promise<void> {
    this.deepLinks.uncover();
    const { [notice.name]: readAt = -QUIET_TIME } = this.readAt;
    if (!this.concernsUser(notice) || performance.now() - readAt < QUIET_TIME) return;
    this.noticeShownFor.set(idToken.get());
    if (notice.name === 'refused' && (await this.continueOtherwise())) return this.noticeShownFor.set(undefined);
    if (notice.name === 'clockIsWrong') this.clock.setInvalidSignatureTrack();
    await this.ask(notice);
  }

  /**
   * After the back end has refused the session, continues with a token from a deep link, or asks for the user's
   * password. Returns false if neither is possible.
   */
  private async continueOtherwise(): Promise<boolean> {
    // If the user has opened a deep link that contains a one-time token, sign in with that token.
    if (await this.deepLinks.signInAnew()) return true;
    // Ask for the password if the user has one, but signed in without it. All other users see a message.
    if (!this.tokens.isHEOTPUserLoggedIn() || hasPassword.get() !== true) return false;
    // Don't open the page that asks for the password a second time. If the user leaves it, the next refused request
    // opens it again.
    if (!entersPassword(this.location.path())) await this.setPassword.navigateToSignUpForSetPassword(true);
    return true;
  }

  private concernsUser({ name }: SessionNotice): boolean {
    // Show no message on sign-in pages, unless a signed-in user is creating or entering their password there.
    const isSignInPage =
      !isInPasswordFlow() && LoginPagePaths.some((path) => path === decodedPath(this.location.path()));
    if (!idToken.get() || isSignInPage) return false;
    // Always show that a sign-out has failed, even without a connection or if another message is open.
    if (name === 'signOutFailed') return true;
    const isConnected = Boolean(this.network.connectionType()) || this.network.isOnline();
    return isConnected && this.noticeShownFor() !== idToken.get();
  }

  private async ask(notice: SessionNotice): Promise<void> {
    const { name, isShowRetryButton } = notice;
    const isFromBeforeAuth0 = this.tokens.validateAuth0UnaraCountries() && !this.tokens.isAuth0Session();
    const row = notices[name === 'refused' && isFromBeforeAuth0 ? 'movedToAuth0' : name];
    const text = (key: string): string => key && this.translate.instant(key);
    const alert = await this.alerts.presentCustomAlert(text(row.title), text(row.message), [
      { text: row.close, role: 'close' },
      ...(isShowRetryButton && !row.endsSession ? [{ text: text('TRANSACTION.RETRY_BUTTON'), role: 'retry' }] : []),
    ]);

    const { role } = await alert.onDidDismiss();
    // The session also ends if the browser's back button has closed the message, unless it has ended meanwhile.
    if (row.endsSession && idToken.get() && this.noticeShownFor() === idToken.get())
      await this.sessionEnd.clearSession({ sessionExpired: true });
    this.noticeShownFor.set(undefined);
    if (role === 'close' && (name === 'serverError' || name === 'clockIsWrong')) this.readAt[name] = performance.now();
    if (role !== 'retry') return;
    if (name === 'signOutFailed') return this.menu.doAuth0Logout();
    const end = await this.loading.during('app-2', () =>
      this.refreshTokenHandler.callRefreshToken({ skipChecks: true }),
    );
    // Reload the page, because the requests that it sent with the old token have failed.
    if (end === 'renewed') this.reloadPage();
    if (end === 'unanswered') await this.handle(notice);
  }
}

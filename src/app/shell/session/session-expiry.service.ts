import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { SessionNews } from '@core/events/bus-messages';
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

/** Pages ask by themselves, too: whoever has read of a trouble isn't told again for so long. */
const PEACE = 60_000;

/** Tells the user what keeps their session from going on, and does what they choose. */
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

  /** The session of which a notice is up. Of the next one the user hears anew. */
  private readonly toldOf = inject(SessionState).value<string>();
  /** By `performance.now()`, as the clock may be what is wrong. */
  private readonly readAt: Partial<Record<SessionNews, number>> = {};

  async handle(notice: SessionNotice): Promise<void> {
    this.deepLinks.uncover();
    const { [notice.news]: readAt = -PEACE } = this.readAt;
    if (!this.concernsUser(notice) || performance.now() - readAt < PEACE) return;
    this.toldOf.set(idToken.get());
    if (notice.news === 'refused' && (await this.opensNext())) return this.toldOf.set(undefined);
    if (notice.news === 'clockIsWrong') this.clock.setInvalidSignatureTrack();
    await this.ask(notice);
  }

  /** Whether a link, or the user's password, opens a session in place of the one that is over. */
  private async opensNext(): Promise<boolean> {
    // A link that found the session so may bring the next one.
    if (await this.deepLinks.signInAnew()) return true;
    // Who came in without a password, but has one, goes on with it.
    if (!this.tokens.isHEOTPUserLoggedIn() || hasPassword.get() !== true) return false;
    // The page for that, if it is open, has heard of it, too. Whoever goes back from there is led there again.
    if (!entersPassword(this.location.path())) await this.setPassword.navigateToSignUpForSetPassword(true);
    return true;
  }

  private concernsUser({ news }: SessionNotice): boolean {
    // Who is being given a password is signed in on those pages, too.
    const isSignInPage =
      !isInPasswordFlow() && LoginPagePaths.some((path) => path === decodedPath(this.location.path()));
    const isConnected = Boolean(this.network.connectionType()) || this.network.isOnline();
    // Who signs out has to hear that it failed, whatever else they are being told.
    const isTold = this.toldOf() === idToken.get() && news !== 'signOutFailed';
    return Boolean(idToken.get()) && isConnected && !isSignInPage && !isTold;
  }

  private async ask(notice: SessionNotice): Promise<void> {
    const { news, isShowRetryButton } = notice;
    const isFromBeforeAuth0 = this.tokens.validateAuth0UnaraCountries() && !this.tokens.isAuth0Session();
    const row = notices[news === 'refused' && isFromBeforeAuth0 ? 'movedToAuth0' : news];
    const text = (key: string): string => key && this.translate.instant(key);
    const alert = await this.alerts.presentCustomAlert(text(row.title), text(row.message), [
      { text: row.close, role: 'close' },
      ...(isShowRetryButton ? [{ text: text('TRANSACTION.RETRY_BUTTON'), role: 'retry' }] : []),
    ]);

    const { role } = await alert.onDidDismiss();
    if (role === 'close' && row.endsSession) await this.sessionEnd.clearSession({ sessionExpired: true });
    this.toldOf.set(undefined);
    if (role === 'close' && (news === 'inTrouble' || news === 'clockIsWrong')) this.readAt[news] = performance.now();
    if (role !== 'retry') return;
    if (news === 'signOutFailed') return this.menu.doAuth0Logout();
    const end = await this.loading.during('app-2', () => this.refreshTokenHandler.callRefreshToken({ asked: true }));
    // What the page had asked for was dropped, or refused.
    if (end === 'renewed') this.reloadPage();
    if (end === 'unanswered') await this.handle(notice);
  }
}

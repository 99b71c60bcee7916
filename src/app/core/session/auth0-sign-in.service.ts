import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Auth0Device, type Auth0Page } from '@platform/auth0-device';
import { EngagementService } from '../analytics/engagement.service';
import { DataEventsService } from '../events/data-events.service';
import { RouteNames, SignInPages } from '../names/routes';
import type { SessionTokens } from '../records/identity';
import { SETTINGS, auth0ReturnAddress } from '../settings';
import { auth0AsksPassword, auth0DeviceErrorToTriggerLogout } from '../storage/stored-keys';
import { AUTH0_SCOPE, Auth0Client } from './auth0-client';
import { SessionWriter } from './session-writer.service';
import { SignInRecordService } from './sign-in-record.service';

/** Signs users in on Auth0's own page, and opens the session that it returns. */
@Injectable({ providedIn: 'root' })
export class Auth0SignInService {
  private readonly web = inject(Auth0Client);
  private readonly device = inject(Auth0Device);
  private readonly dataEvents = inject(DataEventsService);
  private readonly engagement = inject(EngagementService);
  private readonly navigation = inject(NavController);
  private readonly record = inject(SignInRecordService);
  private readonly writer = inject(SessionWriter);
  private readonly settings = inject(SETTINGS);
  private readonly onWeb = this.settings.isBrowserBuild === 'true';

  /**
   * Opens Auth0's sign-in page. `screenHint` chooses the screen to begin with, such as "signup" or "he". After the end
   * of a session, Auth0 has to ask for the password, because the last user may still be signed in there.
   */
  auth0Login(screenHint?: string): Promise<void> {
    const page: Auth0Page = {
      ...(screenHint && { screen_hint: screenHint }),
      ...(auth0AsksPassword.get() && { prompt: 'login' }),
    };
    return this.onWeb ? this.leaveForAuth0(page) : this.loginSignupFromAuth0Device(page);
  }

  private async loginSignupFromAuth0Device(page: Auth0Page): Promise<void> {
    try {
      const answer = await this.device.authorize({
        domain: this.settings.AUTH0_DOMAIN,
        clientId: this.settings.AUTH0_CLIENT_ID,
        returnAddress: auth0ReturnAddress(this.settings),
        scope: AUTH0_SCOPE,
        ...page,
        returned: () => this.web.isReturning.set(true),
      });
      await this.openSession({
        IdToken: answer.idToken,
        AccessToken: answer.accessToken,
        RefreshToken: answer.refreshToken,
      });
    } catch (failure) {
      const message = messageOf(failure);
      if (message === 'user canceled') return;
      auth0DeviceErrorToTriggerLogout.set('true');
      auth0AsksPassword.set('true');
      await this.showFailure(message);
      this.dataEvents.setDataEvent('SHOW_AUTH0_RETRY_POPUP', message);
    } finally {
      this.web.isReturning.set(false);
    }
  }

  /**
   * Opens the session that the Auth0 web client holds, if any. Used after Auth0's sign-in page has sent the user back.
   */
  async validateWebAuthSession(): Promise<void> {
    if (!this.onWeb || !(await this.web.isSignedIn())) return;
    try {
      await this.openSession(await this.web.getTokens());
    } catch (failure) {
      await this.showFailure(messageOf(failure));
    }
  }

  private async leaveForAuth0(page: Auth0Page): Promise<void> {
    // Stay in the app while offline, because the browser's own error page has no way back to it.
    if (!navigator.onLine) return this.showFailure('OFFLINE_SCREEN.TITLE');
    try {
      await this.web.login(page);
    } catch (failure) {
      // A `DOMException` means that the browser forbids storage. No sign-in can be completed then, so don't open
      // Auth0's page.
      if (!(failure instanceof DOMException)) throw failure;
      await this.showFailure(failure.message);
    }
  }

  /**
   * Stores the tokens of a new sign-in, which replaces any other session. Returns false if the session ended before the
   * tokens were stored.
   */
  async storeSession(tokens: SessionTokens): Promise<boolean> {
    const claims = await this.writer.store(tokens, { issuer: 'auth0', newSession: true });
    if (!claims) return false;
    auth0AsksPassword.remove();
    this.record.setLoggedInUserAuthInfo(claims.ct ?? '', claims.email);
    this.record.setSegmentIdentityData(claims.email || claims.phone, claims['custom:UUID'] ?? '');
    this.engagement.initializeAppboy();
    return true;
  }

  private async openSession(tokens: SessionTokens): Promise<void> {
    if (await this.storeSession(tokens)) await this.navigation.navigateForward(`/${RouteNames.dashboard}`);
  }

  private async showFailure(message: string): Promise<void> {
    await this.navigation.navigateForward(SignInPages.methods);
    this.dataEvents.setDataEvent('SHOW_AUTH0_LOGIN_ERROR', message);
  }
}

function messageOf(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure);
}

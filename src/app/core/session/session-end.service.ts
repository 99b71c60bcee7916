import { Injectable, inject } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { withoutDiallingCode } from '../accounts/phone-numbers';
import { SegmentService } from '../analytics/segment.service';
import { TrackingService } from '../analytics/tracking.service';
import { BrowserService } from '../browser/browser.service';
import { DataEventsService } from '../events/data-events.service';
import { EventsService } from '../events/events.service';
import type { CountryCode } from '../names/countries';
import { SignInPages } from '../names/routes';
import { sealPendingPayments } from '../payment/pending/sealed-pending-payments';
import { SETTINGS } from '../settings';
import { AppStorageService } from '../storage/app-storage.service';
import { EncryptionService } from '../storage/encryption.service';
import {
  cognitoUser,
  connectionType,
  currentLoggedInUser,
  currentUser,
  isBiometricsEnabled,
  previousUserUUID,
  registrationTriggered,
  rememberCheck,
  rememberEmail,
  signInName,
  userPhone,
  userType,
  userUUID,
} from '../storage/stored-keys';
import { clearStoredValues } from '../storage/stored-value';
import { AlertsService } from '../ui/alerts.service';
import { Auth0Client } from './auth0-client';
import { SavedUsernameService } from './saved-username.service';
import { SessionEnd, getNavigationRootAfterLogout, logoutFields } from './session-end-rules';
import { SessionState } from '../state/session-state';
import { SetPasswordService } from './set-password.service';
import { TokensService } from './tokens.service';

export interface LogoutAlertTexts {
  title: string;
  message: string;
  cancel: string;
  confirm: string;
}

/** Reads the values of a session that are still needed after its storage is cleared. */
function lastSession(country: CountryCode) {
  return {
    userUUID: userUUID.get(),
    userType: userType.get(),
    userPhone: userPhone.get(),
    // Remove the country's dialling code from the phone number in the token, because users don't type it.
    currentUser: signInName.get() ?? withoutDiallingCode(currentUser.get() ?? '', country),
    connectionType: connectionType.get(),
    isFromBeforeAuth0: !!cognitoUser.get(),
    registrationTriggered: registrationTriggered.get(),
  };
}
type LastSession = ReturnType<typeof lastSession>;

/** Ends sessions. Every sign-out and every expired session goes through this service. */
@Injectable({ providedIn: 'root' })
export class SessionEndService {
  private readonly alerts = inject(AlertsService);
  private readonly appStorage = inject(AppStorageService);
  private readonly auth0 = inject(Auth0Client);
  private readonly browser = inject(BrowserService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly encryption = inject(EncryptionService);
  private readonly events = inject(EventsService);
  private readonly menu = inject(MenuController);
  private readonly navigation = inject(NavController);
  private readonly savedUsername = inject(SavedUsernameService);
  private readonly segment = inject(SegmentService);
  private readonly session = inject(SessionState);
  private readonly setPassword = inject(SetPasswordService);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly settings = inject(SETTINGS);
  private readonly onWeb = this.settings.isBrowserBuild === 'true';
  private ending?: Promise<void>;

  /**
   * Signs the user out. With `toSetPassword`, the session continues instead, and the page opens on which the user
   * enters or creates a password.
   */
  async logout({ toSetPassword = false, userDeleted = false, toSignInMethods = true } = {}): Promise<void> {
    if (!toSetPassword) return this.clearSession({ toSignInMethods, userDeleted });
    await this.setPassword.navigateToSignUpForSetPassword();
    await this.menu.enable(false);
  }

  /**
   * Ends the session. Resolves when the page that follows, mostly a sign-in page, is open. A second call waits for the
   * first.
   */
  clearSession(end: SessionEnd = {}): Promise<void> {
    this.ending ??= this.endSession(end).finally(() => (this.ending = undefined));
    return this.ending;
  }

  /**
   * Ends a session that was opened without a password. The open page stays, so that the user can sign in there with a
   * password.
   */
  clearSessionForSetPasswordFlow(): Promise<void> {
    return this.clearSession({ sessionExpired: true, signsInAnew: true });
  }

  async showLogoutConfirmationAlert(texts: LogoutAlertTexts, toSetPassword = false): Promise<void> {
    await this.alerts.presentCustomAlert(texts.title, texts.message, [
      { text: texts.cancel, role: 'cancel', handler: () => void this.menu.enable(false) },
      { text: texts.confirm, handler: () => void this.logout({ toSetPassword, toSignInMethods: false }) },
    ]);
  }

  /** Explains to a user who signed in without a password that changes to the profile require one. */
  restrictModifyProfileFeature(): Promise<void> {
    const text = (key: string): string => this.translate.instant(key);
    return this.showLogoutConfirmationAlert(
      {
        title: text('PROFILE.MODIFY_PROFILE'),
        message: text('PROFILE.PROFILE_RESTRICT_MESSAGE'),
        cancel: text('PROFILE.OTHER_DELETE_CANCLE'),
        confirm: text('LOGIN.INGRESAR_TEXT'),
      },
      true,
    );
  }

  private async endSession(end: SessionEnd): Promise<void> {
    this.tracking.segmentTrackWithAccountDetails('Logout Attempted', logoutFields(end));
    // Continue the sign-out if the stored records can't be deleted, because the app ignores those that remain.
    const failure = await this.appStorage.clearStorage().catch(({ message = '' }: Error) => ({ message }));
    await sealPendingPayments();

    // Report the end of the session to analytics before the storage is cleared, because the events and their listeners
    // need the user's data.
    this.reportEnd(end, failure);
    this.events.publish('social_logout');

    const last = lastSession(this.settings.countryCode);
    clearStoredValues();
    previousUserUUID.set(last.userUUID);
    this.session.end();
    this.segment.clearIdentify();
    void this.segment.configureAnonymousid();
    this.dataEvents.setDataEvent('close_popup', true);
    await this.menu.enable(false);

    // Clear the storage again, because an answer that arrived during the first clearing may have been stored after it.
    await Promise.allSettled([
      this.encryption.logout(),
      this.appStorage.clearStorage(),
      end.userDeleted && this.forgetUser(),
    ]);
    await this.openNextPage(end, last);
  }

  /** Removes the user name and the biometric lock of a deleted user, who can't sign in any more. */
  private async forgetUser(): Promise<void> {
    for (const remembered of [rememberCheck, rememberEmail, isBiometricsEnabled]) remembered.remove();
    await this.savedUsername.removeSavedUsername();
  }

  private reportEnd(end: SessionEnd, failure: Pick<Error, 'message'> | void): void {
    this.tracking.segmentTrackWithAccountDetails(failure ? 'Logout Failed' : 'Logout Succeeded', {
      ...logoutFields(end),
      ...(failure && { error_id: '', error_type: 'error', error_message: failure.message }),
    });
  }

  private async openNextPage(end: SessionEnd, last: LastSession): Promise<void> {
    if (end.signsInAnew) return;
    if (this.tokens.validateAuth0UnaraCountries()) return this.continueWithAuth0Logout(last);
    if (end.callerOpensNextPage) return;
    const landing = getNavigationRootAfterLogout(end, last);
    userPhone.set(landing.userPhone);
    currentLoggedInUser.set(landing.currentLoggedInUser);
    await this.navigation.navigateRoot(landing.path);
  }

  /** Signs the user out of Auth0, too, unless the session was opened without Auth0 or has already ended there. */
  private async continueWithAuth0Logout(last: LastSession): Promise<void> {
    const isOverThere = last.isFromBeforeAuth0 || last.connectionType === 'magic-link-authentication';
    if (isOverThere) return this.openSignInMethods();
    if (this.onWeb) {
      registrationTriggered.set(last.registrationTriggered);
      // If the device is offline, `logout` rejects, because Auth0's page for signing out can't be reached. Open the
      // app's list of sign-in methods instead.
      return this.auth0.logout().catch(() => this.openSignInMethods());
    }
    await this.browser.openUrl(this.browser.getRedirectUrl());
    await this.clearDataAfterAuth0DeviceLogout(last.registrationTriggered === 'true');
  }

  private async clearDataAfterAuth0DeviceLogout(registering: boolean): Promise<void> {
    if (registering) {
      registrationTriggered.set('true');
      setTimeout(() => this.dataEvents.setDataEvent('CONTINUE_REGISTRATION_AFTER_LOGOUT', true), 2000);
    }
    await this.openSignInMethods();
  }

  private async openSignInMethods(): Promise<void> {
    await this.navigation.navigateRoot(SignInPages.methods);
  }
}

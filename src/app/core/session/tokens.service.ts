import { Injectable, inject } from '@angular/core';
import { type Observable, defer, of } from 'rxjs';
import { SETTINGS } from '../settings';
import { AppStorageService } from '../storage/app-storage.service';
import { EncryptionService } from '../storage/encryption.service';
import {
  audience,
  connectionType,
  idToken,
  refreshToken,
  secureLogin,
  tokenExpiry,
  userType,
} from '../storage/stored-keys';
import { LiveTokensService } from '../state/live-tokens.service';

/** The stored tokens of the session, and what kind of session it is. SessionWriter writes them. */
@Injectable({ providedIn: 'root' })
export class TokensService {
  private readonly settings = inject(SETTINGS);
  private readonly liveTokens = inject(LiveTokensService);
  private readonly appStorage = inject(AppStorageService);
  private readonly encryption = inject(EncryptionService);

  /**
   * Emits once the stored tokens are in memory (`LiveTokensService`), where requests take them from: at once, when no
   * others have been stored since. Never fails.
   */
  updateToken(): Observable<void> {
    return defer(() => (this.areInMemory() ? of(undefined) : this.restore()));
  }

  /** The refresh token in the clear. One that can't be used is removed. */
  async getRefreshToken(): Promise<string | undefined> {
    const stored = refreshToken.get();
    const token = await this.encryption.decrypt(stored);
    if (this.checkRefreshTokenLength(token)) return token;
    // A renewal may have stored another one meanwhile.
    if (refreshToken.get() === stored) refreshToken.remove();
    return undefined;
  }

  /** Whether a text has the shape of a refresh token: the identity back end's have five parts. */
  checkRefreshTokenLength(token: string): boolean {
    if (!token || token === 'undefined') return false;
    return this.validateAuth0UnaraCountries() || token.split('.').length === 5;
  }

  isHEUserLoggedIn(): boolean {
    return userType.get() === 'HE';
  }

  /** The session was opened without a password. */
  isHEOTPUserLoggedIn(): boolean {
    return secureLogin.get() === 'false';
  }

  isMagicLinkSession(): boolean {
    return this.validateAuth0UnaraCountries() && connectionType.get() === 'magic-link-authentication';
  }

  /** Auth0 renews these sessions. Countries that moved to it still have older ones, which the identity back end renews. */
  isAuth0Session(): boolean {
    return this.validateAuth0UnaraCountries() && audience.get() === this.settings.AUTH0_CLIENT_ID;
  }

  /** The country signs in through Auth0. */
  validateAuth0UnaraCountries(): boolean {
    return this.settings.auth0Enabled === 'true';
  }

  /** Header enrichment goes through Auth0, too. */
  validateAuth0HEEnabledUnaraCountries(): boolean {
    return this.settings.heAuth0Enabled === 'true';
  }

  private areInMemory(): boolean {
    const { idToken: id, storedRefreshToken } = this.liveTokens;
    return Boolean(id()) && id() === idToken.get() && storedRefreshToken() === refreshToken.get();
  }

  private async restore(): Promise<void> {
    if (!idToken.get() && tokenExpiry.get()) await this.restoreLostIdToken();
    this.liveTokens.idToken.set(idToken.get() ?? '');

    const stored = refreshToken.get();
    const token = await this.encryption.decrypt(stored);
    if (!token || refreshToken.get() !== stored) return;
    this.liveTokens.refreshToken.set(token);
    this.liveTokens.storedRefreshToken.set(stored);
  }

  /** Browsers may drop a part of their storage; the other store keeps a copy. */
  private async restoreLostIdToken(): Promise<void> {
    const copy = await this.appStorage.getFromStorage('amplify_access_token');
    const token = await this.encryption.decrypt(copy);
    // Unless the session has ended meanwhile.
    if (tokenExpiry.get()) idToken.set(token);
  }
}

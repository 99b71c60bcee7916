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

/** Reads the stored tokens of the session, and tells how the session was opened. `SessionWriter` stores the tokens. */
@Injectable({ providedIn: 'root' })
export class TokensService {
  private readonly settings = inject(SETTINGS);
  private readonly liveTokens = inject(LiveTokensService);
  private readonly appStorage = inject(AppStorageService);
  private readonly encryption = inject(EncryptionService);

  /**
   * Loads the stored tokens into memory (`LiveTokensService`), from where requests read them. Emits when that is done,
   * or at once if the tokens are already in memory. Never fails.
   */
  updateToken(): Observable<void> {
    return defer(() => (this.areInMemory() ? of(undefined) : this.restore()));
  }

  /** Returns the decrypted refresh token. If the stored token can't be used, removes it and returns undefined. */
  async getRefreshToken(): Promise<string | undefined> {
    const stored = refreshToken.get();
    const token = await this.encryption.decrypt(stored);
    if (this.checkRefreshTokenLength(token)) return token;
    // Don't remove a newer token that a renewal has stored meanwhile.
    if (refreshToken.get() === stored) refreshToken.remove();
    return undefined;
  }

  /** Tells whether a text has the form of a refresh token. Refresh tokens of the identity back end have five parts. */
  checkRefreshTokenLength(token: string): boolean {
    if (!token || token === 'undefined') return false;
    return this.validateAuth0UnaraCountries() || token.split('.').length === 5;
  }

  isHEUserLoggedIn(): boolean {
    return userType.get() === 'HE';
  }

  /** Tells whether the session was opened without a password. */
  isHEOTPUserLoggedIn(): boolean {
    return secureLogin.get() === 'false';
  }

  isMagicLinkSession(): boolean {
    return this.validateAuth0UnaraCountries() && connectionType.get() === 'magic-link-authentication';
  }

  /**
   * Tells whether Auth0 renews the session. Countries that moved to Auth0 still have older sessions, which the identity
   * back end renews.
   */
  isAuth0Session(): boolean {
    return this.validateAuth0UnaraCountries() && audience.get() === this.settings.AUTH0_CLIENT_ID;
  }

  /** Tells whether the country signs its users in through Auth0. */
  validateAuth0UnaraCountries(): boolean {
    return this.settings.auth0Enabled === 'true';
  }

  /** Tells whether the country uses Auth0 for the sign-in by header enrichment. */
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

  /** Restores the id token from its copy in the database, because browsers may lose a part of their local storage. */
  private async restoreLostIdToken(): Promise<void> {
    const copy = await this.appStorage.getFromStorage('amplify_access_token');
    const token = await this.encryption.decrypt(copy);
    // Don't restore the token if `tokenExpiry` is missing, because the session has ended meanwhile.
    if (tokenExpiry.get()) idToken.set(token);
  }
}

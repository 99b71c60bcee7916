import { Injectable, inject } from '@angular/core';
import { CountryService } from '../accounts/country.service';
import { injectLater } from '../inject-later';
import { unsealPendingPayments } from '../payment/pending/sealed-pending-payments';
import type { IdTokenClaims, SessionTokens } from '../records/identity';
import { AppStorageService } from '../storage/app-storage.service';
import { EncryptionService } from '../storage/encryption.service';
import {
  accessToken,
  agentId,
  audience,
  authTime,
  connectionType,
  creationChannel,
  creationChannelType,
  currentUser,
  hasPassword,
  idToken,
  intRec,
  refreshToken,
  secureLogin,
  tokenExpiry,
  tokenLocalRequestTime,
  tokenServerRequestTime,
  userPhone,
  userUUID,
} from '../storage/stored-keys';
import { LiveTokensService } from '../state/live-tokens.service';
import { refuseHeReturn } from './he-return';
import { decodeIdToken } from '../state/id-token';
import { restoreLockOf } from './lock-switch';
import { SessionState } from '../state/session-state';
import { SignInWayService } from '../state/sign-in-way.service';
import { TokensService } from './tokens.service';

export interface StoreSessionOptions {
  issuer?: 'identity' | 'auth0';
  /**
   * True if the tokens come from a sign-in, so that they replace all stored tokens. Otherwise the stored refresh token
   * stays if the answer contains no new one.
   */
  newSession?: boolean;
  /** True if the user did not ask to be remembered: the session ends with its id token. */
  forgetRefreshToken?: boolean;
  /** True if the stored user name must not change, because the user signs in by their line. */
  keepUser?: boolean;
  /**
   * True if the signed-in user has created or entered their password. The new session then belongs to the same user,
   * even if it has another user id.
   */
  isSameUser?: boolean;
}

/** Milliseconds before the id token's real expiry from which the app treats the token as expired. */
const renewBefore = { identity: 300_000, auth0: 10_000 };

export class NoSessionError extends Error {}

const uuidOf = (claims: IdTokenClaims) => claims.uuid || claims['custom:UUID'];

/** Stores the tokens of a session. All code that receives tokens uses this service. */
@Injectable({ providedIn: 'root' })
export class SessionWriter {
  private readonly liveTokens = inject(LiveTokensService);
  private readonly appStorage = inject(AppStorageService);
  private readonly country = inject(CountryService);
  private readonly encryption = inject(EncryptionService);
  private readonly sessionEnd = injectLater(() => import('./session-end.service').then((m) => m.SessionEndService));
  private readonly tokens = inject(TokensService);
  private readonly signInWay = inject(SignInWayService);
  private endedSessions = 0;

  constructor() {
    inject(SessionState).onEnd(() => this.endedSessions++);
  }

  /**
   * Stores the tokens and the claims of the id token. Access and refresh token are encrypted. Rejects, and stores
   * nothing, if the answer has no id token. Returns undefined if the session has ended meanwhile.
   */
  async store(answer: SessionTokens, options: StoreSessionOptions = {}): Promise<IdTokenClaims | undefined> {
    const claims = decodeIdToken(answer.IdToken);
    if (!answer.IdToken || !claims) throw new NoSessionError('The answer brings no session');

    if (options.newSession && !options.isSameUser) await this.endOtherSession(uuidOf(claims));
    const session = this.endedSessions;
    const [idCopy, access, refresh] = await Promise.all([
      this.sealed(answer.IdToken),
      this.sealed(answer.AccessToken),
      this.sealed(answer.RefreshToken),
      options.newSession && unsealPendingPayments(uuidOf(claims)),
    ]);
    // Check the stored id token, too: after a sign-out in another browser tab, the token is gone before this tab
    // receives the event.
    const isEnded = session !== this.endedSessions || !(options.newSession || idToken.get());
    if (isEnded) return undefined;

    // From now on, refuse codes from the header-enrichment host, because a late one could sign somebody else in.
    if (options.newSession) refuseHeReturn();
    idToken.set(answer.IdToken);
    this.liveTokens.idToken.set(answer.IdToken);
    if (options.newSession) restoreLockOf(uuidOf(claims));
    this.storeClaims(claims, options);
    if (access || options.newSession) accessToken.set(access);

    const remembered =
      refresh && !options.forgetRefreshToken && this.tokens.checkRefreshTokenLength(answer.RefreshToken ?? '');
    if (remembered || options.newSession) {
      refreshToken.set(remembered ? refresh : undefined);
      this.liveTokens.refreshToken.set((remembered && answer.RefreshToken) || undefined);
      this.liveTokens.storedRefreshToken.set(refreshToken.get());
    }

    void this.storeCopies(idCopy, refresh, options);
    return claims;
  }

  /**
   * Ends the session of another user who has signed in in another browser tab since this sign-in page was opened, so
   * that none of their data remain in the browser.
   */
  private async endOtherSession(user: string | undefined): Promise<void> {
    const other = userUUID.get();
    if (!other || other === user) return;
    const { userName, method, provider } = this.signInWay;
    const way = { method: method(), provider: provider() };
    const typed = userName();
    await (await this.sessionEnd()).clearSession({ sessionExpired: true, signsInAnew: true });
    this.signInWay.setUserName(typed);
    this.signInWay.store(way);
  }

  private storeClaims(claims: IdTokenClaims, { issuer = 'identity', keepUser }: StoreSessionOptions): void {
    tokenExpiry.set(String(claims.exp * 1000 - renewBefore[issuer]));
    tokenServerRequestTime.set(String(claims.iat * 1000 - 300_000));
    tokenLocalRequestTime.set(String(Date.now()));
    userUUID.set(uuidOf(claims));
    authTime.set(String((issuer === 'identity' && claims.auth_time) || claims.exp));
    if (claims.secLogin !== undefined) secureLogin.set(String(claims.secLogin) === 'true' ? 'true' : 'false');
    if (claims.hasPwd !== undefined) hasPassword.set(String(claims.hasPwd) === 'true');
    if (issuer === 'identity') {
      if (claims.ucc) creationChannel.set(claims.ucc);
      if (claims.ucct) creationChannelType.set(claims.ucct);
    }
    if (keepUser) return;
    if (claims.aud) audience.set(claims.aud);
    if (claims.ct) connectionType.set(claims.ct);
    if (claims.agentId) agentId.set(claims.agentId);
    if (claims.intRec) intRec.set(claims.intRec);
    this.storeUser(claims, issuer);
  }

  private storeUser({ email, phone, ct }: IdTokenClaims, issuer: 'identity' | 'auth0'): void {
    const openedByPhone = issuer === 'auth0' && /sms|header-enrichment/.test(ct ?? '');
    const number = openedByPhone && phone ? this.country.getClippedAccountNum(phone) : phone;
    const user = openedByPhone ? number : email || number;
    currentUser.set(user);
    if (user === number) userPhone.set(number);
  }

  /**
   * Stores copies of the tokens in the app's database, because some browsers lose a part of their local storage.
   * `store` doesn't wait for this.
   */
  private async storeCopies(
    idCopy: string | undefined,
    refresh: string | undefined,
    { newSession }: StoreSessionOptions,
  ): Promise<void> {
    const copy = (key: 'amplify_access_token' | 'amplify_refresh_token', value: string | undefined) =>
      value ? this.appStorage.setIntoStorage(key, value) : this.appStorage.removeFromStorage(key);
    await Promise.allSettled([
      copy('amplify_access_token', idCopy),
      ...(refresh || newSession ? [copy('amplify_refresh_token', refresh)] : []),
    ]);
  }

  /** Returns the encrypted token. Undefined if it can't be encrypted, so that it isn't stored. */
  private async sealed(token: string | null | undefined): Promise<string | undefined> {
    return token ? this.encryption.encrypt(token).catch(() => undefined) : undefined;
  }
}

import { Injectable, inject, signal } from '@angular/core';
import type { ICache, Auth0Client as WebClient } from '@auth0/auth0-spa-js';
import type { Auth0Page } from '@platform/auth0-device';
import { memoryCache } from '@platform/memory-cache';
import { injectLater } from '../inject-later';
import { decodedPath } from '../names/routes';
import type { SessionTokens } from '../records/identity';
import { SETTINGS } from '../settings';
import { EncryptionService } from '../storage/encryption.service';
import { auth0AsksPassword, idToken } from '../storage/stored-keys';
import { Auth0Cache } from './auth0-cache';
import { SessionState } from '../state/session-state';

export const AUTH0_SCOPE = 'openid profile email read:current_user offline_access';

/** Error message of Auth0's client for an answer to a sign-in that is no longer in progress. */
export const SIGN_IN_EXPIRED = 'Invalid state';

/**
 * Seconds by which the device's clock may run ahead when the session is renewed. Each refresh token is valid once. If
 * Auth0's client refused the answer because of the clock, it would lose the next refresh token, and the session would
 * end. `RefreshTokenHandlerService` tells the user to set the clock.
 */
const CLOCK_TOLERANCE = 10 * 365 * 24 * 3600;

/** Wraps Auth0's web client. Its package is loaded at first use, and so never in countries without Auth0. */
@Injectable({ providedIn: 'root' })
export class Auth0Client {
  private readonly settings = inject(SETTINGS);
  private readonly encryption = inject(EncryptionService);
  private readonly signIn = injectLater(() => import('./auth0-sign-in.service').then((m) => m.Auth0SignInService));
  private client?: Promise<WebClient>;
  private cache?: Auth0Cache;

  /** True after the user has returned from Auth0's sign-in page, until their session is open. */
  readonly isReturning = signal(false);
  /** Reason why the last return from Auth0's sign-in page opened no session. */
  readonly returnFailure = signal<string | undefined>(undefined);

  constructor() {
    inject(SessionState).onEnd(() => {
      this.cache?.close();
      this.cache = undefined;
      this.client = undefined;
      // Make Auth0 ask for the password at the next sign-in, because the user may still be signed in there: Auth0's
      // page for signing out can't always be reached.
      if (this.settings.auth0Enabled === 'true') auth0AsksPassword.set('true');
    });
  }

  /**
   * Handles the return from Auth0's sign-in page. Await it before the first navigation, which removes the query from
   * the address. On the app's own sign-in page it does nothing, because the parameter `code` comes from header
   * enrichment there.
   */
  async handleReturn(): Promise<void> {
    const { pathname, search, href } = window.location;
    const query = new URLSearchParams(search);
    const isReturn = query.has('state') && (query.has('code') || query.has('error'));
    if (this.settings.auth0Enabled !== 'true' || !isReturn || decodedPath(pathname) === '/ingresar') return;
    await this.storeAnswer(href);
    // Remove Auth0's code from the address, because it works only once and nobody else should see it.
    history.replaceState(history.state, '', pathname);
  }

  /**
   * Stores the tokens that Auth0 returned, from which the sign-in page then opens the session. If another browser tab
   * has opened a session meanwhile, a session with the new tokens replaces it at once.
   */
  private async storeAnswer(address: string): Promise<void> {
    this.isReturning.set(true);
    let isSessionOpen = false;
    try {
      // Keep the tokens in memory at first, because another browser tab could otherwise renew its own session with
      // them.
      const answer = new Map<string, unknown>();
      const client = await this.create(memoryCache(answer));
      const { appState } = await client.handleRedirectCallback<Auth0Page>(address);
      // Refuse a sign-in that began before another browser tab ended the last session, because Auth0 didn't ask for a
      // password then.
      if (auth0AsksPassword.get() && !appState?.prompt) throw new Error(SIGN_IN_EXPIRED);
      if (idToken.get()) isSessionOpen = await (await this.signIn()).storeSession(await tokensOf(client));
      await this.storeTokens(answer);
    } catch (failure) {
      if (!isSessionOpen) this.noteRefusal(failure instanceof Error ? failure.message : String(failure));
    }
    // Uncover the app, which is hidden during the return from Auth0's page. If no session is open, the sign-in page
    // does this.
    if (idToken.get()) this.isReturning.set(false);
  }

  private noteRefusal(message: string): void {
    if (idToken.get()) {
      // Show no failure if the sign-in has expired, because it may have succeeded earlier and opened the present
      // session.
      if (message !== SIGN_IN_EXPIRED) this.returnFailure.set(message);
      return;
    }
    this.returnFailure.set(message);
    // Make Auth0 ask for a password next time, because it still regards this user as signed in and would let in anybody
    // who opens its page.
    if (message !== SIGN_IN_EXPIRED) auth0AsksPassword.set('true');
  }

  /** Stores the tokens of a sign-in, so that the session can be renewed later. */
  private async storeTokens(answer: ReadonlyMap<string, unknown>): Promise<void> {
    await this.load();
    for (const [key, entry] of answer) await this.cache?.set(key, entry);
  }

  /** Leaves the app for Auth0's sign-in page. */
  async login(page: Auth0Page): Promise<void> {
    await (await this.load()).loginWithRedirect<Auth0Page>({ authorizationParams: page, appState: page });
  }

  async isSignedIn(): Promise<boolean> {
    try {
      return await (await this.load()).isAuthenticated();
    } catch (failure) {
      // Nobody can be signed in if the browser forbids storage.
      if (failure instanceof DOMException) return false;
      throw failure;
    }
  }

  /**
   * Returns the session's tokens without asking the user. With `renewed`, Auth0 issues new tokens, otherwise the stored
   * ones are returned.
   */
  async getTokens({ renewed = false } = {}): Promise<SessionTokens> {
    return tokensOf(await this.load(), renewed);
  }

  /**
   * Leaves the app for an Auth0 page, which signs the user out of Auth0 and then opens the app again. Rejects if the
   * device is offline.
   */
  async logout(): Promise<void> {
    if (!navigator.onLine) {
      await this.logoutLocally();
      throw new Error("Auth0's sign-out page can't be opened, because the device is offline");
    }
    await (await this.load()).logout({ logoutParams: { returnTo: window.location.origin } });
  }

  /** Removes Auth0's tokens from this browser. The user stays signed in at Auth0. */
  async logoutLocally(): Promise<void> {
    await (await this.load()).logout({ openUrl: false });
  }

  private load(): Promise<WebClient> {
    this.cache ??= new Auth0Cache(this.encryption);
    this.client ??= this.create(this.cache, CLOCK_TOLERANCE).catch((failure) => {
      this.client = undefined;
      throw failure;
    });
    return this.client;
  }

  private async create(cache: ICache, leeway?: number): Promise<WebClient> {
    const { Auth0Client: Client } = await import('@auth0/auth0-spa-js');
    return new Client({
      domain: this.settings.AUTH0_DOMAIN,
      clientId: this.settings.AUTH0_CLIENT_ID,
      useRefreshTokens: true,
      useRefreshTokensFallback: false,
      cache,
      leeway,
      authorizationParams: { redirect_uri: window.location.origin, scope: AUTH0_SCOPE },
    });
  }
}

async function tokensOf(client: WebClient, renewed = false): Promise<SessionTokens> {
  const AccessToken = await client.getTokenSilently({ cacheMode: renewed ? 'off' : 'on' });
  return { AccessToken, IdToken: (await client.getIdTokenClaims())?.__raw };
}

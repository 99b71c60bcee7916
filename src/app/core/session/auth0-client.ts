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

/** What Auth0's client says of an answer to a question that isn't open any more. */
export const BEGIN_ANEW = 'Invalid state';

/** Auth0's own web client. Its package is loaded at first use, so never in countries that sign in without Auth0. */
@Injectable({ providedIn: 'root' })
export class Auth0Client {
  private readonly settings = inject(SETTINGS);
  private readonly encryption = inject(EncryptionService);
  private readonly signIn = injectLater(() => import('./auth0-sign-in.service').then((m) => m.Auth0SignInService));
  private client?: Promise<WebClient>;
  private cache?: Auth0Cache;

  /** The user comes back from the Auth0 page, and waits for the session that it gave them. */
  readonly isReturning = signal(false);
  /** Why the last return from the Auth0 page brought no session. */
  readonly returnFailure = signal<string | undefined>(undefined);

  constructor() {
    inject(SessionState).onEnd(() => {
      this.cache?.close();
      this.cache = undefined;
      this.client = undefined;
      // Auth0's own session may go on: its page for signing out isn't always reached.
      if (this.settings.auth0Enabled === 'true') auth0AsksPassword.set('true');
    });
  }

  /**
   * Takes the user back from the Auth0 page. To be awaited before the first navigation, which drops the query.
   * The sign-in page is left alone: there `code` belongs to the header enrichment.
   */
  async takeReturn(): Promise<void> {
    const { pathname, search, href } = window.location;
    const query = new URLSearchParams(search);
    const isReturn = query.has('state') && (query.has('code') || query.has('error'));
    if (this.settings.auth0Enabled !== 'true' || !isReturn || decodedPath(pathname) === '/ingresar') return;
    await this.takeAnswer(href);
    // The code works once and is nobody else's business.
    history.replaceState(history.state, '', pathname);
  }

  /** The sign-in page opens the session that it brings, unless somebody else has signed in by another tab meanwhile. */
  private async takeAnswer(address: string): Promise<void> {
    this.isReturning.set(true);
    try {
      // Not stored yet: the session of another tab would renew itself with these tokens.
      const answer = new Map<string, unknown>();
      const client = await this.create(memoryCache(answer));
      const { appState } = await client.handleRedirectCallback<Auth0Page>(address);
      // A page that was open before the last session ended, in another tab, lets its user in without a word.
      if (auth0AsksPassword.get() && !appState?.prompt) throw new Error(BEGIN_ANEW);
      if (idToken.get()) await (await this.signIn()).storeSession(await tokensOf(client));
      await this.keep(answer);
    } catch (failure) {
      if (!idToken.get()) this.noteRefusal(failure instanceof Error ? failure.message : String(failure));
    }
    // With a session by now another page comes first.
    if (idToken.get()) this.isReturning.set(false);
  }

  private noteRefusal(message: string): void {
    this.returnFailure.set(message);
    // Auth0 counts this user as signed in, and would let them back in as soon as anybody opens its page.
    if (message !== BEGIN_ANEW) auth0AsksPassword.set('true');
  }

  /** Stores the tokens of a sign-in, for the session to renew itself with them. */
  private async keep(answer: ReadonlyMap<string, unknown>): Promise<void> {
    await this.load();
    for (const [key, entry] of answer) await this.cache?.set(key, entry);
  }

  /** Leaves the app for the Auth0 page. */
  async login(page: Auth0Page): Promise<void> {
    await (await this.load()).loginWithRedirect<Auth0Page>({ authorizationParams: page, appState: page });
  }

  async isSignedIn(): Promise<boolean> {
    try {
      return await (await this.load()).isAuthenticated();
    } catch (failure) {
      // Where the browser forbids its storage, nobody is.
      if (failure instanceof DOMException) return false;
      throw failure;
    }
  }

  /** The session's tokens, without asking the user. `renewed` ones come from Auth0, others from the client's store. */
  async getTokens({ renewed = false } = {}): Promise<SessionTokens> {
    return tokensOf(await this.load(), renewed);
  }

  /** Leaves the app for the Auth0 page, which ends the session there and returns. Rejects when that can't be reached. */
  async logout(): Promise<void> {
    if (!navigator.onLine) {
      await this.logoutLocally();
      throw new Error('Nobody would find back from there');
    }
    await (await this.load()).logout({ logoutParams: { returnTo: window.location.origin } });
  }

  /** Forgets the session in this browser alone. */
  async logoutLocally(): Promise<void> {
    await (await this.load()).logout({ openUrl: false });
  }

  private load(): Promise<WebClient> {
    this.cache ??= new Auth0Cache(this.encryption);
    this.client ??= this.create(this.cache).catch((failure) => {
      this.client = undefined;
      throw failure;
    });
    return this.client;
  }

  private async create(cache: ICache): Promise<WebClient> {
    const { Auth0Client: Client } = await import('@auth0/auth0-spa-js');
    return new Client({
      domain: this.settings.AUTH0_DOMAIN,
      clientId: this.settings.AUTH0_CLIENT_ID,
      useRefreshTokens: true,
      useRefreshTokensFallback: false,
      cache,
      authorizationParams: { redirect_uri: window.location.origin, scope: AUTH0_SCOPE },
    });
  }
}

async function tokensOf(client: WebClient, renewed = false): Promise<SessionTokens> {
  const AccessToken = await client.getTokenSilently({ cacheMode: renewed ? 'off' : 'on' });
  return { AccessToken, IdToken: (await client.getIdTokenClaims())?.__raw };
}

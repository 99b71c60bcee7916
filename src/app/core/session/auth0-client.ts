import { Injectable, inject, signal } from '@angular/core';
import type { Auth0Client as WebClient } from '@auth0/auth0-spa-js';
import type { Auth0Page } from '@platform/auth0-device';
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
  private client?: Promise<WebClient>;
  private cache?: Auth0Cache;

  /** The user comes back from the Auth0 page, and waits for the session that it gave them. */
  readonly isReturning = signal(false);
  /** Why the last return from the Auth0 page brought no session. */
  readonly returnFailure = signal<string | undefined>(undefined);

  constructor() {
    inject(SessionState).onEnd(() => {
      this.cache?.close();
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
    // Whoever has signed in by another tab meanwhile stays so: their next renewal would bring the tokens of this answer.
    if (!idToken.get()) await this.takeAnswer(href);
    // The code works once and is nobody else's business.
    history.replaceState(history.state, '', pathname);
  }

  /** The sign-in page opens the session that it brings. */
  private async takeAnswer(address: string): Promise<void> {
    this.isReturning.set(true);
    try {
      const { appState } = await (await this.load()).handleRedirectCallback<Auth0Page>(address);
      await this.checkIfAsked(appState);
    } catch (failure) {
      this.returnFailure.set(failure instanceof Error ? failure.message : String(failure));
    }
    // With a session by now another page comes first.
    if (idToken.get()) this.isReturning.set(false);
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
    const client = await this.load();
    const AccessToken = await client.getTokenSilently({ cacheMode: renewed ? 'off' : 'on' });
    return { AccessToken, IdToken: (await client.getIdTokenClaims())?.__raw };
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

  /** A page of Auth0's that was open before the last session ended, in another tab, lets its user in without a word. */
  private async checkIfAsked(page: Auth0Page | undefined): Promise<void> {
    if (!auth0AsksPassword.get() || page?.prompt) return;
    await this.logoutLocally();
    throw new Error(BEGIN_ANEW);
  }

  private load(): Promise<WebClient> {
    this.client ??= import('@auth0/auth0-spa-js').then(
      ({ Auth0Client: Client }) => {
        this.cache = new Auth0Cache(this.encryption);
        return new Client({
          domain: this.settings.AUTH0_DOMAIN,
          clientId: this.settings.AUTH0_CLIENT_ID,
          useRefreshTokens: true,
          useRefreshTokensFallback: false,
          cache: this.cache,
          authorizationParams: { redirect_uri: window.location.origin, scope: AUTH0_SCOPE },
        });
      },
      (failure) => {
        this.client = undefined;
        throw failure;
      },
    );
    return this.client;
  }
}

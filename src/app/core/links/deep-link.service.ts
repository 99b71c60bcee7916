import { Injectable, inject, signal } from '@angular/core';
import { address } from '../api/address';
import { DataEventsService } from '../events/data-events.service';
import { injectLater } from '../inject-later';
import { countryRules } from '../names/countries';
import { RouteNames, SignInPages, decodedPath } from '../names/routes';
import { methodUnderWay } from '../payment/pending-payments';
import type { UserAccount } from '../records/account';
import { SessionState } from '../state/session-state';
import { isTokenExpired } from '../session/token-expiry';
import { TokensService } from '../session/tokens.service';
import { SETTINGS } from '../settings';
import { type DeepLinkRequest, auth0DeeplinkObject, deeplinkObject, idToken } from '../storage/stored-keys';
import { deepLinkOf } from './deep-links';
import { linkQueryOf, queryTextOf } from './link-query';
import type { LinkToken } from './link-sign-in.service';
import { type PaymentReturn, isPaymentReturn, paymentReturnOf, returnLinkOf } from './payment-returns';

/** The list of accounts. Once it has them, it has the link that waits carried out: `openKept`. */
const accountList = `/${RouteNames.dashboard}`;

/** Milliseconds for which the way back to a payment waits for a sign-in: it names a line and an order. */
const PATIENCE = 24 * 60 * 60_000;

/** What a link may say of its account, of what is bought or paid, and how. Nothing else of its query is written down: it can hold a one-time token. */
const keptFields = [
  ...['msisdn', 'billingAccount', 'billingType'],
  ...['paymentmethod', 'amount', 'enteredAmount'],
  ...['category', 'productId'],
  ...['slug', 'title', 'tagHtml'],
];

/** A link that waits for the accounts, or is being carried out. */
interface Waiting {
  readonly request: DeepLinkRequest;
  /** The way back to a payment, which `pending-payments.ts` knows, too. */
  readonly isRemembered?: boolean;
  run?: Promise<boolean>;
}

/** Links from outside. One that needs the user's accounts is kept until the list of them is open, across a sign-in, too. */
@Injectable({ providedIn: 'root' })
export class DeepLinkService {
  private readonly targets = injectLater(() => import('./link-targets.service').then((m) => m.LinkTargetsService));
  private readonly signIns = injectLater(() => import('./link-sign-in.service').then((m) => m.LinkSignInService));
  private readonly lineSignIn = injectLater(() =>
    import('../session/he-user-authentication.service').then((m) => m.HeUserAuthenticationService),
  );
  private readonly country = inject(SETTINGS).countryCode;
  private readonly dataEvents = inject(DataEventsService);
  /** Signing in on Auth0's page leaves the app. */
  private readonly kept = inject(TokensService).validateAuth0UnaraCountries() ? auth0DeeplinkObject : deeplinkObject;
  private readonly covers = signal(false);
  /** A link is being carried out: the app is covered until its page is open. */
  readonly isUnderWay = this.covers.asReadonly();
  private waiting?: Waiting;
  /** The way back to a payment whose end the user doesn't know yet. */
  private followed?: DeepLinkRequest;
  private norvoMoneyCode?: string;
  /** Not sent yet: the session may have run out without the app knowing it. */
  private token?: LinkToken;
  private signingIn?: { readonly ott: string; readonly end: Promise<void> };

  constructor() {
    const { at = Date.now() } = this.kept.get() ?? {};
    if (Date.now() - at > PATIENCE) this.kept.remove();
    inject(SessionState).onEnd(() => {
      this.token = undefined;
      // What the user hasn't seen yet waits for the next sign-in. Of a payment nothing is written down once more.
      this.waiting ??= this.followed && { request: this.followed, isRemembered: true };
      this.kept.set(this.waiting?.isRemembered ? undefined : this.waiting?.request);
    });
  }

  /** The page to open first for an address; nothing when it is no link. */
  receive(address: string, isSignedIn: boolean): string | undefined {
    const path = decodedPath(address);
    const query = linkQueryOf(address);
    if (isPaymentReturn(path)) {
      const returned = paymentReturnOf(path, query, methodUnderWay);
      const isFollowed = returned && returnLinkOf(returned) === this.followed?.path;
      // That page is open, and asks by itself how the order stands.
      if (isFollowed && !returned.norvoMoneyCode) return undefined;
      this.norvoMoneyCode = returned?.norvoMoneyCode;
      if (returned) this.keep(returnLinkOf(returned));
      return isSignedIn ? accountList : SignInPages.methods;
    }
    const link = deepLinkOf(path);
    const { username, ott, phone } = query;
    // Any address can ask for the line to be recognised.
    if (phone === 'true' && !isSignedIn && countryRules[this.country].hasLines) void this.signInByLine();
    if (!link) return undefined;
    if (username && ott) void this.signInBy({ username, ott, isRemembered: link.opens === 'session' });
    else if (link.opens === 'dashboard') this.token = undefined;
    if (link.opens === 'signIn') return isSignedIn ? accountList : link.translatedAppUrl;
    if (link.opens === 'profile' && isSignedIn) {
      if (link.event) this.dataEvents.setDataEvent(link.event, true);
      return link.translatedAppUrl;
    }
    if (link.opens === 'dashboard') this.forgetPage();
    else if (link.opens !== 'session') this.keep(path, queryTextOf(query, keptFields));
    return isSignedIn ? accountList : SignInPages.methods;
  }

  /** A link to this order waits for the accounts, is being carried out, or has led to the page that follows it. */
  leadsTo(purchaseOrderId: string): boolean {
    const links = [this.waiting?.request ?? this.kept.get(), this.followed];
    return links.some((link) => link?.path.includes(address`/po/${purchaseOrderId}`));
  }

  /** A payment is followed whose end the user doesn't know yet; nothing when they do, or have left it. */
  follow(payment: PaymentReturn | undefined): void {
    this.followed = payment && requestOf(returnLinkOf(payment));
  }

  /**
   * Carries out the kept link, once. False when there is none, or none of the accounts can follow it.
   * Rejects when the account can't be opened: then the next look at the accounts tries again.
   */
  async openKept(accounts: readonly UserAccount[]): Promise<boolean> {
    const session = idToken.get();
    await this.signingIn?.end;
    // These accounts are a former customer's: the link goes on with its owner's.
    if (idToken.get() !== session) return true;
    const request = this.kept.get();
    if (request) this.waiting = { request };
    const link = this.waiting;
    if (!link) return false;
    return (link.run ??= this.carryOut(link, accounts));
  }

  /** In place of a session that has run out, by the token of the link that has met it. False when nobody is signed in. */
  async signInAnew(): Promise<boolean> {
    const session = idToken.get();
    await this.signingIn?.end;
    const { token } = this;
    if (token && idToken.get() === session) {
      this.token = undefined;
      await this.covered(async () => (await this.signIns()).signIn(token)).catch(() => undefined);
    }
    return idToken.get() !== session;
  }

  /** A back end has accepted the present session: no link's token opens another one in its place later. */
  confirmSession(): void {
    this.token = undefined;
  }

  /** The user has something to answer first. */
  uncover(): void {
    this.covers.set(false);
  }

  /** The user has gone elsewhere: a link that is still waiting would take them away from there. */
  forget(): void {
    if (!this.waiting?.run) this.token = undefined;
    this.forgetPage();
  }

  private forgetPage(): void {
    if (this.waiting?.run) return;
    this.waiting = undefined;
    this.kept.remove();
  }

  private carryOut(link: Waiting, accounts: readonly UserAccount[]): Promise<boolean> {
    const isLatest = () => this.waiting === link;
    this.kept.remove();
    return this.covered(async () => {
      try {
        const { norvoMoneyCode } = this;
        const isOpen = await (await this.targets()).open(link.request, accounts, norvoMoneyCode);
        if (isLatest()) {
          // Without an end the session is over: the link goes on after the next sign-in.
          if (isOpen === undefined) this.keepOn(link);
          else {
            this.waiting = undefined;
            this.token = undefined;
            this.norvoMoneyCode = undefined;
          }
        }
        return isOpen ?? true;
      } catch (failure) {
        if (isLatest()) this.keepOn(link);
        throw failure;
      }
    });
  }

  /** The first page doesn't wait for it. A second press on the same link changes nothing. */
  private async signInBy(token: LinkToken): Promise<void> {
    if (this.signingIn?.ott === token.ott) return;
    this.token = token;
    const end = this.covered(async () => {
      const signIns = await this.signIns();
      if (!(await signIns.mayOpen())) return;
      try {
        await signIns.signIn(token);
      } catch (failure) {
        // Whoever is still signed in stays where they are.
        if (!isTokenExpired()) this.forget();
        await signIns.tell(failure);
      }
      if (this.token === token) this.token = undefined;
    }).finally(() => {
      if (this.signingIn?.end === end) this.signingIn = undefined;
    });
    this.signingIn = { ott: token.ott, end };
    await end;
  }

  private async signInByLine(): Promise<void> {
    await (await this.signIns()).firstPage();
    await (await this.lineSignIn()).followLink();
  }

  private async covered<T>(work: () => Promise<T>): Promise<T> {
    this.covers.set(true);
    try {
      return await work();
    } finally {
      if (!this.waiting?.run) this.covers.set(false);
    }
  }

  private keepOn(link: Waiting): void {
    link.run = undefined;
    this.kept.set(link.request);
  }

  private keep(path: string, queryString = ''): void {
    this.waiting = { request: requestOf(path, queryString) };
    this.kept.set(this.waiting.request);
  }
}

const requestOf = (path: string, queryString = ''): DeepLinkRequest => ({
  host: '',
  path,
  url: '',
  queryString,
  at: isPaymentReturn(path) ? Date.now() : undefined,
});

import { Injectable, inject, signal } from '@angular/core';
import { address } from '../api/address';
import { DataEventsService } from '../events/data-events.service';
import { injectLater } from '../inject-later';
import { countryRules } from '../names/countries';
import { RouteNames, SignInPages, decodedPath } from '../names/routes';
import { methodOfOrder } from '../payment/pending/pending-records';
import type { UserAccount } from '../records/account';
import { SessionState } from '../state/session-state';
import { isTokenExpired } from '../session/token-expiry';
import { TokensService } from '../session/tokens.service';
import { SETTINGS } from '../settings';
import { type DeepLinkRequest, auth0DeeplinkObject, deeplinkObject, idToken } from '../storage/stored-keys';
import { type DeepLink, deepLinkOf } from './deep-links';
import { type LinkQuery, linkQueryOf, queryTextOf } from './link-query';
import type { LinkToken } from './link-sign-in.service';
import { type PaymentReturn, isPaymentReturn, paymentReturnOf, returnLinkOf } from './payment-returns';

/**
 * Page that lists the user's accounts. Once the accounts are loaded, it opens the deep link that is waiting
 * (`openKeptLink`).
 */
const accountList = `/${RouteNames.dashboard}`;

/**
 * Milliseconds for which a link back to a payment is stored until the user signs in. Older links are deleted, because
 * they contain the number of a line and the id of an order.
 */
const RETURN_LINK_LIFETIME = 24 * 60 * 60_000;

/** Query parameters that are stored with a deep link. All others are dropped, because they can hold secrets. */
const keptFields = [
  ...['msisdn', 'billingAccount', 'billingType'],
  ...['paymentmethod', 'amount', 'enteredAmount'],
  ...['category', 'productId'],
];

/** Query parameters that sign a user in, hold a token, or continue a payment in a wallet. They are never stored. */
const secretFields = ['username', 'ott', 'phone', 'code', 'refreshToken'];

/** Returns the query parameters of a deep link that are stored. Remote components have parameters of their own. */
function keptQueryOf({ opens }: DeepLink, query: LinkQuery): string {
  const names = Object.keys(query).filter((name) => !secretFields.includes(name));
  return queryTextOf(query, opens === 'webComponent' ? names : keptFields);
}

/** Deep link that waits until the user's accounts are loaded, or that is being opened. */
interface WaitingLink {
  readonly request: DeepLinkRequest;
  /**
   * True for a link back to a payment that already has a stored record (`pending-payments.ts`). The link itself is then
   * not stored.
   */
  readonly isRemembered?: boolean;
  opening?: Promise<boolean>;
}

/**
 * Receives deep links. A link that needs the user's accounts is kept, also during a sign-in, until the list of accounts
 * is open.
 */
@Injectable({ providedIn: 'root' })
export class DeepLinkService {
  private readonly targets = injectLater(() => import('./link-targets.service').then((m) => m.LinkTargetsService));
  private readonly signIns = injectLater(() => import('./link-sign-in.service').then((m) => m.LinkSignInService));
  private readonly lineSignIn = injectLater(() =>
    import('../session/he-user-authentication.service').then((m) => m.HeUserAuthenticationService),
  );
  private readonly country = inject(SETTINGS).countryCode;
  private readonly dataEvents = inject(DataEventsService);
  /**
   * Stored deep link, which is opened after the sign-in. Countries that sign in on Auth0's page store it under another
   * key.
   */
  private readonly kept = inject(TokensService).validateAuth0UnaraCountries() ? auth0DeeplinkObject : deeplinkObject;
  private readonly isCovered = signal(false);
  /** True while a link is being opened. The loading animation then covers the app until the link's page is open. */
  readonly isOpeningLink = this.isCovered.asReadonly();
  private waiting?: WaitingLink;
  /** Link back to a payment whose outcome the user doesn't know yet. */
  private followedPayment?: DeepLinkRequest;
  private norvoMoneyCode?: string;
  /**
   * One-time token of a deep link that arrived while a session was open. `signInAnew` uses the token if the back end
   * refuses that session.
   */
  private token?: LinkToken;
  private signingIn?: { readonly ott: string; readonly end: Promise<void> };

  constructor() {
    const { at = Date.now() } = this.kept.get() ?? {};
    if (Date.now() - at > RETURN_LINK_LIFETIME) this.kept.remove();
    inject(SessionState).onEnd(() => {
      this.token = undefined;
      // If the session ends while the user waits for the outcome of a payment, keep the link to this payment for the
      // next sign-in. Keep it only in memory, because the storage already contains a record of the payment.
      this.waiting ??= this.followedPayment && { request: this.followedPayment, isRemembered: true };
      this.kept.set(this.waiting?.isRemembered ? undefined : this.waiting?.request);
    });
  }

  /**
   * Receives the address of a deep link, and returns the page to open now. Usually that is the sign-in or the list of
   * accounts, because the link's own page can only open once the accounts are loaded. Returns undefined if the address
   * is no deep link, or if its page is open already.
   */
  receive(address: string, isSignedIn: boolean): string | undefined {
    const path = decodedPath(address);
    const query = linkQueryOf(address);
    if (isPaymentReturn(path)) {
      const returned = paymentReturnOf(path, query, methodOfOrder);
      const isFollowed = returned && returnLinkOf(returned) === this.followedPayment?.path;
      // Ignore a link to an order whose progress the open page already shows, because that page requests the status by
      // itself.
      if (isFollowed && !returned.norvoMoneyCode) return undefined;
      this.norvoMoneyCode = returned?.norvoMoneyCode;
      if (returned) this.keep(returnLinkOf(returned));
      return isSignedIn ? accountList : SignInPages.methods;
    }
    const link = deepLinkOf(path);
    const { username, ott, phone } = query;
    // On every address, the parameter "phone" signs the user in by the line that the device uses.
    if (phone === 'true' && !isSignedIn && countryRules[this.country].hasLines) void this.signInByLine();
    if (!link) return undefined;
    if (username && ott) void this.signInBy({ username, ott, isRemembered: link.opens === 'session' });
    else if (link.opens === 'dashboard') this.token = undefined;
    if (link.opens === 'signIn') return isSignedIn ? accountList : link.translatedAppUrl;
    if (link.opens === 'profile' && isSignedIn) {
      if (link.event) this.dataEvents.setDataEvent(link.event, true);
      return link.translatedAppUrl;
    }
    if (link.opens === 'dashboard') this.dropLinkToPage();
    else if (link.opens !== 'session') this.keep(path, keptQueryOf(link, query));
    return isSignedIn ? accountList : SignInPages.methods;
  }

  /**
   * True if a link to the order is waiting for the user's accounts or is being opened. Also true while the page that it
   * has opened shows the order's progress.
   */
  hasLinkToOrder(purchaseOrderId: string): boolean {
    const links = [this.waiting?.request ?? this.kept.get(), this.followedPayment];
    return links.some((link) => link?.path.includes(address`/po/${purchaseOrderId}`));
  }

  /**
   * Sets the payment whose progress the open page shows. Undefined once the user knows the outcome or has left the
   * page.
   */
  setFollowedPayment(payment: PaymentReturn | undefined): void {
    this.followedPayment = payment && requestOf(returnLinkOf(payment));
  }

  /**
   * Opens the deep link that has waited for the user's accounts, once. Returns false if no link is waiting, or if none
   * of the accounts can open it. Rejects if the account can't be loaded: the link is kept, and the next call tries
   * again.
   */
  async openKeptLink(accounts: readonly UserAccount[]): Promise<boolean> {
    const session = idToken.get();
    await this.signingIn?.end;
    // If another session has begun meanwhile, keep the link until the accounts of the new session are loaded.
    if (idToken.get() !== session) return true;
    const request = this.kept.get();
    if (request) this.waiting = { request };
    const link = this.waiting;
    if (!link) return false;
    return (link.opening ??= this.openLink(link, accounts));
  }

  /**
   * Signs in with the one-time token of a link, after the back end has refused the current session. Returns false if no
   * new session was opened.
   */
  async signInAnew(): Promise<boolean> {
    const session = idToken.get();
    await this.signingIn?.end;
    const { token } = this;
    if (token && idToken.get() === session) {
      this.token = undefined;
      await this.coverDuring(async () => (await this.signIns()).signIn(token)).catch(() => undefined);
    }
    return idToken.get() !== session;
  }

  /**
   * Discards the one-time token of a deep link, which isn't needed once a back end has accepted the current session.
   */
  confirmSession(): void {
    this.token = undefined;
  }

  /**
   * Hides the loading animation that covers the app while a deep link opens, so that the user can answer a question.
   */
  uncover(): void {
    this.isCovered.set(false);
  }

  /**
   * Discards a deep link that is still waiting, because the user has opened another page and would be taken away from
   * it.
   */
  dropWaitingLink(): void {
    if (!this.waiting?.opening) this.token = undefined;
    this.dropLinkToPage();
  }

  private dropLinkToPage(): void {
    if (this.waiting?.opening) return;
    this.waiting = undefined;
    this.kept.remove();
  }

  private openLink(link: WaitingLink, accounts: readonly UserAccount[]): Promise<boolean> {
    const isLatest = () => this.waiting === link;
    this.kept.remove();
    return this.coverDuring(async () => {
      try {
        const { norvoMoneyCode } = this;
        const isOpen = await (await this.targets()).open(link.request, accounts, norvoMoneyCode);
        if (isLatest()) {
          // If `isOpen` is undefined, the session has ended: keep the deep link for the next sign-in.
          if (isOpen === undefined) this.keepForNextTry(link);
          else {
            this.waiting = undefined;
            this.token = undefined;
            this.norvoMoneyCode = undefined;
          }
        }
        return isOpen ?? true;
      } catch (failure) {
        if (isLatest()) this.keepForNextTry(link);
        throw failure;
      }
    });
  }

  /**
   * Signs in with the one-time token of a deep link, while the app already opens its first page. Does nothing if a
   * sign-in with the same token is still running.
   */
  private async signInBy(token: LinkToken): Promise<void> {
    if (this.signingIn?.ott === token.ott) return;
    this.token = token;
    const end = this.coverDuring(async () => {
      const signIns = await this.signIns();
      if (!(await signIns.maySignIn())) return;
      try {
        await signIns.signIn(token);
      } catch (failure) {
        // If the sign-in fails but the user's session is still valid, discard the link, so that the user stays on the
        // open page.
        if (!isTokenExpired()) this.dropWaitingLink();
        await signIns.showFailure(failure);
      }
      if (this.token === token) this.token = undefined;
    }).finally(() => {
      if (this.signingIn?.end === end) this.signingIn = undefined;
    });
    this.signingIn = { ott: token.ott, end };
    await end;
  }

  private async signInByLine(): Promise<void> {
    await (await this.signIns()).untilFirstPage();
    await (await this.lineSignIn()).signInByLink();
  }

  private async coverDuring<T>(work: () => Promise<T>): Promise<T> {
    this.isCovered.set(true);
    try {
      return await work();
    } finally {
      if (!this.waiting?.opening) this.isCovered.set(false);
    }
  }

  private keepForNextTry(link: WaitingLink): void {
    link.opening = undefined;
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

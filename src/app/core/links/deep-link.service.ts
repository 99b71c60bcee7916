import { Injectable, inject } from '@angular/core';
import { injectLater } from '../inject-later';
import { RouteNames, SignInPages, decodedPath } from '../names/routes';
import type { UserAccount } from '../records/account';
import { AppUtilsService } from '../session/app-utils.service';
import { SessionState } from '../session/session-state';
import { TokensService } from '../session/tokens.service';
import {
  type DeepLinkRequest,
  auth0DeeplinkObject,
  deeplinkObject,
  paymentTypeForDeeplink,
} from '../storage/stored-keys';
import { deepLinkOf } from './deep-links';
import { linkQueryOf, queryTextOf } from './link-query';
import { type PaymentReturn, isPaymentReturn, paymentReturnOf, returnLinkOf } from './payment-returns';

const dashboard = `/${RouteNames.dashboard}`;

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
  run?: Promise<boolean>;
}

/** Links from outside. One that needs the user's accounts is kept until the dashboard has them, across a sign-in, too. */
@Injectable({ providedIn: 'root' })
export class DeepLinkService {
  private readonly targets = injectLater(() => import('./link-targets.service').then((m) => m.LinkTargetsService));
  private readonly utils = inject(AppUtilsService);
  /** Signing in on Auth0's page leaves the app. */
  private readonly kept = inject(TokensService).validateAuth0UnaraCountries() ? auth0DeeplinkObject : deeplinkObject;
  private waiting?: Waiting;
  /** The way back to a payment whose end the user doesn't know yet. */
  private followed?: DeepLinkRequest;
  private norvoMoneyCode?: string;

  constructor() {
    // What the user hasn't seen yet waits for the next sign-in.
    inject(SessionState).onEnd(() => this.kept.set(this.waiting?.request ?? this.followed));
  }

  /** The page to open first for an address; nothing when it is no link. */
  receive(address: string, isSignedIn: boolean): string | undefined {
    const path = decodedPath(address);
    const query = linkQueryOf(address);
    if (isPaymentReturn(path)) {
      const returned = paymentReturnOf(path, query, paymentTypeForDeeplink.get());
      this.norvoMoneyCode = returned?.norvoMoneyCode;
      if (returned) this.keep(returnLinkOf(returned));
      return isSignedIn ? dashboard : SignInPages.methods;
    }
    const link = deepLinkOf(path);
    if (!link) return undefined;
    if (link.opens === 'signIn') return isSignedIn ? dashboard : link.translatedAppUrl;
    if (link.opens === 'profile' && isSignedIn) return link.translatedAppUrl;
    if (link.opens === 'dashboard') this.forget();
    else if (link.opens !== 'session') this.keep(path, queryTextOf(query, keptFields));
    return isSignedIn ? dashboard : SignInPages.methods;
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
    const request = this.kept.get();
    if (request) this.waiting = { request };
    const link = this.waiting;
    if (!link) return false;
    return (link.run ??= this.carryOut(link, accounts));
  }

  /** The user has gone elsewhere: a link that is still waiting would take them away from there. */
  forget(): void {
    if (this.waiting?.run) return;
    this.waiting = undefined;
    this.kept.remove();
  }

  private async carryOut(link: Waiting, accounts: readonly UserAccount[]): Promise<boolean> {
    const isLatest = () => this.waiting === link;
    this.kept.remove();
    this.utils.isDeeplinkInprogress.set(true);
    try {
      const { norvoMoneyCode } = this;
      const isOpen = await (await this.targets()).open(link.request, accounts, norvoMoneyCode);
      if (isLatest()) {
        // Without an end the session is over: the link goes on after the next sign-in.
        if (isOpen === undefined) this.keepOn(link);
        else {
          this.waiting = undefined;
          this.norvoMoneyCode = undefined;
        }
      }
      return isOpen ?? true;
    } catch (failure) {
      if (isLatest()) this.keepOn(link);
      throw failure;
    } finally {
      if (!this.waiting?.run) this.utils.isDeeplinkInprogress.set(false);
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

const requestOf = (path: string, queryString = ''): DeepLinkRequest => ({ host: '', path, url: '', queryString });

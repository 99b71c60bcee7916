import { Injectable, inject } from '@angular/core';
import { injectLater } from '../inject-later';
import { pageNameOf } from '../names/page-name';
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
import { NavigatorService } from '../ui/navigator.service';
import { accountOf, deepLinkOf, isRefused } from './deep-links';
import { type PaymentReturn, isPaymentReturn, paymentReturnOf, returnLinkOf } from './payment-returns';

const dashboard = `/${RouteNames.dashboard}`;
/** What a link may say about its account, and how that is to pay. Nothing else of its query is written down: it can hold a one-time token. */
const accountFields = ['msisdn', 'billingAccount', 'billingType', 'paymentmethod'];

/** Links from outside. One that needs the user's accounts is kept until the dashboard has them, across a sign-in, too. */
@Injectable({ providedIn: 'root' })
export class DeepLinkService {
  private readonly accountSwitch = injectLater(() =>
    import('../accounts/account-switch.service').then((m) => m.AccountSwitchService),
  );
  private readonly returns = injectLater(() => import('./payment-return.service').then((m) => m.PaymentReturnService));
  private readonly navigator = inject(NavigatorService);
  private readonly utils = inject(AppUtilsService);
  /** Signing in on Auth0's page leaves the app. */
  private readonly kept = inject(TokensService).validateAuth0UnaraCountries() ? auth0DeeplinkObject : deeplinkObject;
  /** What the user hasn't seen yet: it waits for the next sign-in when the session ends meanwhile. */
  private unseen?: DeepLinkRequest;
  private norvoMoneyCode?: string;

  constructor() {
    inject(SessionState).onEnd(() => this.kept.set(this.unseen));
  }

  /** The page to open first for an address; nothing when it is no link. */
  receive(address: string, isSignedIn: boolean): string | undefined {
    const path = decodedPath(address);
    if (isPaymentReturn(path)) {
      const returned = paymentReturnOf(path, queryOf(address), paymentTypeForDeeplink.get());
      this.norvoMoneyCode = returned?.norvoMoneyCode;
      if (returned) this.keep(returnLinkOf(returned));
      return isSignedIn ? dashboard : SignInPages.methods;
    }
    const link = deepLinkOf(path);
    if (!link) return undefined;
    if (link.opens === 'signIn') return isSignedIn ? dashboard : link.translatedAppUrl;
    if (link.opens === 'profile' && isSignedIn) return link.translatedAppUrl;
    if (link.opens !== 'dashboard') this.keep(path, accountQueryOf(address));
    return isSignedIn ? dashboard : SignInPages.methods;
  }

  /** A payment is followed whose end the user doesn't know yet; nothing when they do, or have left it. */
  follow(payment: PaymentReturn | undefined): void {
    this.unseen = payment && requestOf(returnLinkOf(payment));
  }

  /**
   * Carries out the kept link, once. False when there is none, or none of the accounts can follow it.
   * Rejects when the account can't be opened.
   */
  async openKept(accounts: readonly UserAccount[]): Promise<boolean> {
    const request = this.kept.get();
    this.kept.remove();
    if (!request) return false;
    this.utils.isDeeplinkInprogress.set(true);
    try {
      const payment = paymentReturnOf(decodedPath(request.path));
      if (payment) return await this.openPayment(payment, accounts);
      this.unseen = undefined;
      return await this.openLink(request, accounts);
    } finally {
      this.utils.isDeeplinkInprogress.set(false);
    }
  }

  private async openLink({ path, queryString }: DeepLinkRequest, accounts: readonly UserAccount[]): Promise<boolean> {
    const link = deepLinkOf(path);
    if (!link) return false;
    if (link.opens !== 'tab') return this.navigator.forward(link.translatedAppUrl);
    const query = new URLSearchParams(queryString);
    const account = accountOf(link, query, accounts);
    if (!account || isRefused(link, account)) return false;
    await (await this.accountSwitch()).open(account, pageNameOf(link.translatedAppUrl));
    if (link.addsSubscription) await (await this.returns()).addSubscription(query.get('paymentmethod'));
    return true;
  }

  /** Until its page is there, the next look at the accounts tries again: the user must hear of their money. */
  private async openPayment(payment: PaymentReturn, accounts: readonly UserAccount[]): Promise<boolean> {
    try {
      const returned = { ...payment, norvoMoneyCode: this.norvoMoneyCode };
      const isOpen = await (await this.returns()).open(returned, accounts);
      this.norvoMoneyCode = undefined;
      // The page that follows an order has the link from here on; of a subscription there is no order.
      if (!payment.purchaseOrderId) this.unseen = undefined;
      return isOpen;
    } catch (failure) {
      this.keep(returnLinkOf(payment));
      throw failure;
    }
  }

  private keep(path: string, queryString?: string): void {
    this.unseen = requestOf(path, queryString);
    this.kept.set(this.unseen);
  }
}

const requestOf = (path: string, queryString = ''): DeepLinkRequest => ({ host: '', path, url: '', queryString });

const queryOf = (address: string): string => address.split('#', 1)[0].split('?')[1] ?? '';

function accountQueryOf(address: string): string {
  const query = new URLSearchParams(queryOf(address));
  return new URLSearchParams([...query].filter(([name]) => accountFields.includes(name))).toString();
}

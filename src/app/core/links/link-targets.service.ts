import { Injectable, inject } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { filter, take } from 'rxjs';
import { accountNumberOf, isMobileAccountCheck, isSameAccount } from '../accounts/account-rules';
import { AccountSwitchService, type WantedTab } from '../linked-accounts/account-switch.service';
import { DataEventsService } from '../events/data-events.service';
import { countryRules } from '../names/countries';
import type { PaymentMethodCode } from '../names/payments';
import { pageNameOf } from '../names/page-name';
import { RouteNames, decodedPath } from '../names/routes';
import { AccountOffersService } from '../offers/account-offers.service';
import { offerOf } from '../offers/linked-offer';
import { paymentMethods } from '../payment/payment-facts';
import { PaymentRoutesService } from '../payment-flow/payment-routes.service';
import { PaymentStartService } from '../payment-flow/payment-start.service';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { SETTINGS } from '../settings';
import { type DeepLinkRequest, isDeeplinkForCompras } from '../storage/stored-keys';
import { TabsService } from '../tabs/tabs.service';
import { NavigatorService } from '../ui/navigator.service';
import { type DeepLink, accountOf, deepLinkOf, isRefused } from './deep-links';
import { type LinkQuery, linkQueryOf, queryTextOf } from './link-query';
import { PaymentReturnService } from './payment-return.service';
import { paymentReturnOf } from './payment-returns';

interface LinkToOpen<Link = DeepLink> {
  readonly link: Link;
  readonly query: LinkQuery;
  readonly account: UserAccount;
}

/** Opens the page that a deep link points to. It never pays or orders anything, because anybody can write a link. */
@Injectable({ providedIn: 'root' })
export class LinkTargetsService {
  private readonly accountSwitch = inject(AccountSwitchService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly data = inject(DataService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly offers = inject(AccountOffersService);
  private readonly onWeb = inject(SETTINGS).isBrowserBuild === 'true';
  private readonly payments = inject(PaymentStartService);
  private readonly returns = inject(PaymentReturnService);
  private readonly router = inject(Router);
  private readonly routes = inject(PaymentRoutesService);
  private readonly tabs = inject(TabsService);

  /**
   * Opens the page of a link. Returns false if none of the accounts can open it, and undefined if the session ended
   * meanwhile.
   */
  async open(
    { path, queryString }: DeepLinkRequest,
    accounts: readonly UserAccount[],
    norvoMoneyCode?: string,
  ): Promise<boolean | undefined> {
    const payment = paymentReturnOf(decodedPath(path));
    if (payment) return this.returns.open({ ...payment, norvoMoneyCode }, accounts);
    const link = deepLinkOf(path);
    if (!link) return false;
    if ('translatedAppUrl' in link) {
      if (link.event) this.dataEvents.setDataEvent(link.event, true);
      return this.navigator.forward(link.translatedAppUrl);
    }
    const query = linkQueryOf(`?${queryString}`);
    const account = accountOf(link, query, accounts);
    if (!account || isRefused(link, account)) return false;
    return link.opens === 'premium' ? this.openPremium(path, account) : this.openTarget({ link, query, account });
  }

  private async openTarget({ link, query, account }: LinkToOpen): Promise<boolean | undefined> {
    switch (link.opens) {
      case 'tab':
        return this.openAccount(account, { tab: link.tab });
      case 'card':
        return this.openCard({ link, query, account });
      case 'purchases':
        return query['productId'] ? this.openOffer(query, account) : this.openPurchases(account, query['category']);
      case 'topUps':
        return this.openPurchases(account, countryRules[this.country].sections.topUps);
      case 'webComponent':
        return this.openWebComponent(query, account);
      default:
        return false;
    }
  }

  private async openPurchases(account: UserAccount, section: string | undefined): Promise<true | undefined> {
    if (!(await this.openAccount(account))) return undefined;
    if (!this.hasPurchases()) return true;
    // Remember that a link opened the purchases page: when the user closes it in a device build, the account's first
    // tab opens.
    if (!this.onWeb) isDeeplinkForCompras.set('true');
    await this.routes.navigateToComprar(section);
    return true;
  }

  /** Opens the payment of the linked offer. If the offer no longer exists, the account's first tab stays open. */
  private async openOffer({ category, productId, paymentmethod }: LinkQuery, account: UserAccount) {
    if (!(await this.openAccount(account))) return undefined;
    await this.offers.whenLoaded();
    const packageInfo = offerOf(this.offers.offers(), category, productId);
    if (!packageInfo || !this.hasPurchases() || !isSameAccount(account, this.data.selectedAccount())) return true;
    if (!this.onWeb) isDeeplinkForCompras.set('true');
    const selectedAccountNumber = accountNumberOf(account);
    const payment = {
      paymentFlowName: 'compras',
      selectedAccountNumber,
      packageInfo,
      isRequestFromDeeplink: true,
    } as const;
    await this.payments.start(payment, methodOf(paymentmethod), this.routes.startRouteOf('compras'));
    return true;
  }

  /** Opens the list of premium services, or one service if the last segment of the link's path names it. */
  private async openPremium(path: string, account: UserAccount): Promise<true | undefined> {
    const isOffered = countryRules[this.country].hasLines || !isMobileAccountCheck(account);
    if (!isOffered) return this.openAccount(account);
    const isThere = await this.accountSwitch.open(account, { component: 'PremiumServiceComponent' });
    if (!isThere) return isThere === undefined ? undefined : true;
    const words = path.split('/').length > 3 ? [encodeURIComponent(pageNameOf(path))] : [];
    await this.navigator.forward(this.tabs.pathUnderTab(RouteNames.premium, ...words));
    return true;
  }

  /**
   * Opens the remote component whose identifier (`slug`) the link contains, if a tab of the account has this component.
   */
  private async openWebComponent(query: LinkQuery, account: UserAccount): Promise<boolean | undefined> {
    const { slug } = query;
    if (!slug) return false;
    const isThere = await this.accountSwitch.open(account, { slug });
    if (!isThere) return isThere;
    const parameters = queryTextOf(query, Object.keys(query));
    return this.navigator.forward(`${this.tabs.pathUnderTab(RouteNames.masterDetail)}?${parameters}`);
  }

  private hasPurchases(): boolean {
    return this.tabs.getTabIndexBasedOnComponentName('RechargeTypeComponent') >= 0;
  }

  /** Opens the account on the wanted tab, or on its first tab if the account doesn't have the wanted one. */
  private async openAccount(account: UserAccount, wanted?: WantedTab): Promise<true | undefined> {
    return (await this.accountSwitch.open(account, wanted)) === undefined ? undefined : true;
  }

  private async openCard({
    link: { component, event },
    query,
    account,
  }: LinkToOpen<Extract<DeepLink, { opens: 'card' }>>): Promise<true | undefined> {
    const isThere = await this.accountSwitch.open(account, { component });
    if (isThere) {
      const { amount, enteredAmount, paymentmethod } = query;
      const state = { amount, enteredAmount, selectedPaymentMethodName: methodOf(paymentmethod) };
      this.dataEvents.setDataEvent(event, { account, state });
      // Discard the link if the user leaves the tab before the widget has handled it.
      const tab = this.tabs.pathUnderTab();
      const isElsewhere = (change: unknown) => change instanceof NavigationStart && change.url !== tab;
      this.router.events.pipe(filter(isElsewhere), take(1)).subscribe(() => this.dataEvents.setDataEvent(event, null));
    }
    return isThere === undefined ? undefined : true;
  }
}

/** Returns the payment method that a link names, or undefined if the app doesn't know it. */
function methodOf(word: string | undefined): PaymentMethodCode | undefined {
  return word && Object.hasOwn(paymentMethods, word) ? (word as PaymentMethodCode) : undefined;
}

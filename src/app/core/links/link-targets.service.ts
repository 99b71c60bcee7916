import { Injectable, inject } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { filter, take } from 'rxjs';
import { AccountSwitchService, type TabWanted } from '../accounts/account-switch.service';
import { DataEventsService } from '../events/data-events.service';
import type { PaymentMethodCode } from '../names/payments';
import { decodedPath } from '../names/routes';
import { paymentMethods } from '../purchases/payment-facts';
import type { UserAccount } from '../records/account';
import type { DeepLinkRequest } from '../storage/stored-keys';
import { TabsService } from '../tabs/tabs.service';
import { NavigatorService } from '../ui/navigator.service';
import { type DeepLink, accountOf, deepLinkOf, isRefused } from './deep-links';
import { type LinkQuery, linkQueryOf } from './link-query';
import { PaymentReturnService } from './payment-return.service';
import { paymentReturnOf } from './payment-returns';

interface Followed<Link = DeepLink> {
  readonly link: Link;
  readonly query: LinkQuery;
  readonly account: UserAccount;
}

/** Leads to where a link points. Nothing is paid or ordered on the way: anybody can write a link. */
@Injectable({ providedIn: 'root' })
export class LinkTargetsService {
  private readonly accountSwitch = inject(AccountSwitchService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly returns = inject(PaymentReturnService);
  private readonly router = inject(Router);
  private readonly tabs = inject(TabsService);

  /** False when none of the accounts leads there; nothing when the session ended meanwhile. */
  async open(
    { path, queryString }: DeepLinkRequest,
    accounts: readonly UserAccount[],
    norvoMoneyCode?: string,
  ): Promise<boolean | undefined> {
    const payment = paymentReturnOf(decodedPath(path));
    if (payment) return this.returns.open({ ...payment, norvoMoneyCode }, accounts);
    const link = deepLinkOf(path);
    if (!link) return false;
    if ('translatedAppUrl' in link) return this.navigator.forward(link.translatedAppUrl);
    const query = linkQueryOf(`?${queryString}`);
    const account = accountOf(link, query, accounts);
    if (!account || isRefused(link, account)) return false;
    return this.openOf({ link, query, account });
  }

  private async openOf({ link, query, account }: Followed): Promise<boolean | undefined> {
    switch (link.opens) {
      case 'tab':
        return this.openAccount(account, { tab: link.tab });
      case 'card':
        return this.openCard({ link, query, account });
      default:
        return false;
    }
  }

  /** The account's first tab stands in for one that it doesn't have. */
  private async openAccount(account: UserAccount, wanted?: TabWanted): Promise<true | undefined> {
    return (await this.accountSwitch.open(account, wanted)) === undefined ? undefined : true;
  }

  private async openCard({
    link: { component, event },
    query,
    account,
  }: Followed<Extract<DeepLink, { opens: 'card' }>>): Promise<true | undefined> {
    const isThere = await this.accountSwitch.open(account, { component });
    if (isThere && event) {
      const { amount, enteredAmount, paymentmethod } = query;
      const state = { amount, enteredAmount, selectedPaymentMethodName: methodOf(paymentmethod) };
      this.dataEvents.setDataEvent(event, { account, state });
      // What the card hasn't taken when the customer goes elsewhere is over.
      const tab = this.tabs.pathUnderTab();
      const isElsewhere = (change: unknown) => change instanceof NavigationStart && change.url !== tab;
      this.router.events.pipe(filter(isElsewhere), take(1)).subscribe(() => this.dataEvents.setDataEvent(event, null));
    }
    return isThere === undefined ? undefined : true;
  }
}

/** A method that the app doesn't know is none. */
function methodOf(word: string | undefined): PaymentMethodCode | undefined {
  return word && Object.hasOwn(paymentMethods, word) ? (word as PaymentMethodCode) : undefined;
}

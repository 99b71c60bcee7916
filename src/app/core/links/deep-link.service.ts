import { Injectable, inject } from '@angular/core';
import { injectLater } from '../inject-later';
import { pageNameOf } from '../names/page-name';
import { RouteNames, SignInPages, decodedPath } from '../names/routes';
import type { UserAccount } from '../records/account';
import { AppUtilsService } from '../session/app-utils.service';
import { TokensService } from '../session/tokens.service';
import { auth0DeeplinkObject, deeplinkObject } from '../storage/stored-keys';
import { NavigatorService } from '../ui/navigator.service';
import { accountOf, deepLinkOf, isRefused } from './deep-links';

const dashboard = `/${RouteNames.dashboard}`;
/** What a link may say about its account. Nothing else of its query is written down: it can hold a one-time token. */
const accountFields = ['msisdn', 'billingAccount', 'billingType'];

/** Links from outside. One that needs the user's accounts is kept until the dashboard has them, across a sign-in, too. */
@Injectable({ providedIn: 'root' })
export class DeepLinkService {
  private readonly accountSwitch = injectLater(() =>
    import('../accounts/account-switch.service').then((m) => m.AccountSwitchService),
  );
  private readonly navigator = inject(NavigatorService);
  private readonly utils = inject(AppUtilsService);
  /** Signing in on Auth0's page leaves the app. */
  private readonly kept = inject(TokensService).validateAuth0UnaraCountries() ? auth0DeeplinkObject : deeplinkObject;

  /** The page to open first for an address; nothing when it is no link. */
  receive(address: string, isSignedIn: boolean): string | undefined {
    const path = decodedPath(address);
    const link = deepLinkOf(path);
    if (!link) return undefined;
    if (link.opens === 'signIn') return isSignedIn ? dashboard : link.translatedAppUrl;
    if (link.opens === 'profile' && isSignedIn) return link.translatedAppUrl;
    if (link.opens !== 'dashboard') {
      this.kept.set({ host: '', path, url: '', queryString: accountQueryOf(address) });
    }
    return isSignedIn ? dashboard : SignInPages.methods;
  }

  /**
   * Carries out the kept link, once. False when there is none, or none of the accounts can follow it.
   * Rejects when the account can't be opened.
   */
  async openKept(accounts: readonly UserAccount[]): Promise<boolean> {
    const request = this.kept.get();
    this.kept.remove();
    const link = request && deepLinkOf(request.path);
    if (!link) return false;
    this.utils.isDeeplinkInprogress.set(true);
    try {
      if (link.opens !== 'tab') return await this.navigator.forward(link.translatedAppUrl);
      const account = accountOf(link, new URLSearchParams(request.queryString), accounts);
      if (!account || isRefused(link, account)) return false;
      await (await this.accountSwitch()).open(account, pageNameOf(link.translatedAppUrl));
      return true;
    } finally {
      this.utils.isDeeplinkInprogress.set(false);
    }
  }
}

function accountQueryOf(address: string): string {
  const query = new URLSearchParams(address.split('#', 1)[0].split('?')[1]);
  return new URLSearchParams([...query].filter(([name]) => accountFields.includes(name))).toString();
}

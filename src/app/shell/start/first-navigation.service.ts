import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationError, Router } from '@angular/router';
import { filter, map, skipWhile, switchMap, take, takeUntil } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { DeepLinkService } from '@core/links/deep-link.service';
import { withOneSlash } from '@core/links/link-address';
import { RouteNames } from '@core/names/routes';
import { Auth0Client } from '@core/session/auth0-client';
import { DataService } from '@core/state/data.service';
import { SETTINGS } from '@core/settings';
import { restorePendingPayments, takePaymentLink } from '@core/payment/pending/pending-records';
import { pendingPayments } from '@core/storage/stored-keys';
import { injectWithConnection } from '@core/ui/lazy-code';
import { LayoutService } from '@core/ui/layout.service';
import { SessionWatch } from '../session/session-watch.service';
import { AppCheckService } from './app-check.service';
import { firstPage } from './first-page';
import { SessionRestoreService } from './session-restore.service';

/** Decides which page opens first, and starts the router with it. */
@Injectable({ providedIn: 'root' })
export class FirstNavigation {
  private readonly accounts = inject(AccountsService);
  private readonly appCheck = inject(AppCheckService);
  private readonly auth0 = inject(Auth0Client);
  private readonly auth0Entry = injectWithConnection(() =>
    import('../../auth/login-methods/auth0-entry.service').then((m) => m.Auth0EntryService),
  );
  private readonly data = inject(DataService);
  private readonly deepLinks = inject(DeepLinkService);
  private readonly isDesktop = inject(LayoutService).isDesktop;
  private readonly location = inject(Location);
  private readonly onWeb = inject(SETTINGS).isBrowserBuild === 'true';
  private readonly router = inject(Router);
  private readonly session = inject(SessionRestoreService);
  private readonly sessionWatch = inject(SessionWatch);
  private readonly isOffline = toObservable(this.appCheck.isOffline);

  async begin(): Promise<void> {
    this.repeatUntilOpen();
    const payments = restorePendingPayments();
    await this.auth0.handleReturn();
    const isSignedIn = await this.session.restore();
    if (!this.onWeb && isSignedIn && !(await (await this.sessionWatch.lock()).unlockAtStart())) {
      // The user didn't unlock the app and was signed out, so a sign-in page is already open.
      return this.router.initialNavigation();
    }
    const address = withOneSlash(this.location.path(true)) || '/';
    // The sign-in page doesn't need the records, and reading them takes a slow phone a while.
    if (isSignedIn || address !== '/') await payments;
    const accountRoot = this.data.selectedAccount() && this.accounts.getAccountTypeRoute();
    const situation = { address, isSignedIn, accountRoot, onWeb: this.onWeb, isDesktop: this.isDesktop() };
    const linked = this.onWeb ? this.deepLinks.receive(address, isSignedIn) : undefined;
    let page = linked ?? firstPage(situation);
    // If a payment is unfinished, open its page, unless the user has opened a particular page.
    if (!linked && page === `/${RouteNames.dashboard}`) {
      const wayBack = await this.takePaymentLink();
      if (wayBack) page = this.deepLinks.receive(wayBack, true) ?? page;
    }
    this.location.replaceState(page);
    this.router.initialNavigation();
    if (isSignedIn && this.auth0.returnFailure()) await (await this.auth0Entry()).explainFailure();
  }

  /**
   * Shows the offline page if the code of the first page can't be loaded. Opens the first page once the back end can be
   * reached.
   */
  private repeatUntilOpen(): void {
    const { events } = this.router;
    const isBack = this.isOffline.pipe(
      skipWhile((isOffline) => !isOffline),
      filter((isOffline) => !isOffline),
      take(1),
    );
    events
      .pipe(
        filter((event) => event instanceof NavigationError),
        switchMap(({ url }) => {
          this.appCheck.isOffline.set(true);
          return isBack.pipe(map(() => url));
        }),
        takeUntil(events.pipe(filter((event) => event instanceof NavigationEnd))),
      )
      .subscribe((url) => void this.router.navigateByUrl(url));
  }

  private async takePaymentLink(): Promise<string | undefined> {
    return pendingPayments.get() && takePaymentLink();
  }
}

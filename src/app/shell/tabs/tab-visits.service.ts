import { Injectable, computed, effect, inject, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter, map } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { HeaderService } from '@core/events/header.service';
import { decodedPath } from '@core/names/routes';
import { AccountOffersService } from '@core/offers/account-offers.service';
import { DataService } from '@core/state/data.service';
import { type TabPath, isPurchasesPath, parseTabPath } from '@core/tabs/tab-paths';
import { TabsService } from '@core/tabs/tabs.service';
import { tabPages } from './tab-pages';

/** Milliseconds after which an open tab counts as viewed in analytics. */
const VIEW_DELAY = 500;

const isSamePlace = (a?: TabPath, b?: TabPath) => a?.root === b?.root && a?.tab === b?.tab;

/**
 * Tells which tab is open, and reports views of tabs to analytics. When the user leaves the purchases, a purchase for
 * another line ends. The open tab is read from the address, so that it is known even after a reload.
 */
@Injectable({ providedIn: 'root' })
export class TabVisits {
  private readonly router = inject(Router);
  private readonly accounts = inject(AccountsService);
  private readonly data = inject(DataService);
  private readonly header = inject(HeaderService);
  private readonly offers = inject(AccountOffersService);
  private readonly survey = inject(SurveyService);
  private readonly tabs = inject(TabsService);
  private readonly tracking = inject(TrackingService);

  readonly path = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map(() => decodedPath(this.router.url)),
    ),
    { initialValue: decodedPath(this.router.url) },
  );
  /** Tab that is open. It stays the same while a page below the tab is shown. */
  readonly openTab = computed(() => parseTabPath(this.path()), { equal: isSamePlace });
  /** Tab whose own page is visible. Undefined while a page below a tab is shown. */
  readonly shownTab = computed(() => (parseTabPath(this.path())?.isTabItself ? this.openTab() : undefined));

  private readonly view = computed(
    () => {
      const shown = this.shownTab();
      // Report no view of a tab to analytics while the template of another account is loading, because the app doesn't
      // know that account's tabs yet.
      const isKnown = shown && this.tabs.getTabIndex(shown.tab) >= 0;
      return isKnown ? { ...shown, account: this.accounts.selectedAccountNumber() } : undefined;
    },
    { equal: (a, b) => isSamePlace(a, b) && a?.account === b?.account },
  );

  constructor() {
    effect(() => {
      // A purchase for another line ends when the user leaves the purchases, however they do it.
      if (!isPurchasesPath(this.path())) untracked(() => this.offers.returnToOwnLine());
    });
    effect(() => {
      if (this.shownTab()) {
        this.header.setHeaderProperties({ shouldShowBackButton: false });
        this.survey.addQuorvelNPS_ScreenName();
      } else {
        this.survey.removeScreenName();
      }
    });
    effect((onCleanup) => {
      const view = this.view();
      if (!view) return;
      this.tabs.setTabTitle(view.tab);
      const report = setTimeout(() => this.report(view), VIEW_DELAY);
      onCleanup(() => clearTimeout(report));
    });
  }

  private report({ root, tab }: TabPath): void {
    const account = this.data.selectedAccount();
    const page = tabPages[root][tab];
    if (account && page) this.tracking.setSegmentPageTracking(account, ...page.pageView);
  }
}

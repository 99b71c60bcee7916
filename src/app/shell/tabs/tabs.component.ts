import { Component, computed, effect, inject, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { map, merge } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { EngagementService } from '@core/analytics/engagement.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import { type HeaderProperties, HeaderService } from '@core/events/header.service';
import { storeTabs, knownTabsOf } from '@core/tabs/known-tabs';
import type { KnownTab } from '@core/storage/stored-keys';
import { TabsService } from '@core/tabs/tabs.service';
import { LayoutService } from '@core/ui/layout.service';
import { TabheaderComponent } from '@shared/account-header/tabheader.component';
import { TabBarComponent } from '@shared/tab-bar/tab-bar.component';
import { WebIframeComponent, type WebViewData } from '@shared/web-iframe/web-iframe.component';
import { BrowserHistoryService } from '../history/browser-history.service';
import { ModalPopupHeaderComponent } from '../purchases/modal-popup-header.component';
import { PurchasesTabService } from '../purchases/purchases-tab.service';
import { TabChangeService } from './tab-change.service';
import { TabVisits } from './tab-visits.service';
import { TabsRestoreService } from './tabs-restore.service';

/** Frame around every page of an account: its header, its tab bar, and the page of the open tab. */
@Component({
  selector: 'kelda-tabs',
  templateUrl: './tabs.component.html',
  styleUrls: ['../../shared/tab-bar/frame.scss', './tabs.component.scss'],
  imports: [IonRouterOutlet, ModalPopupHeaderComponent, TabBarComponent, TabheaderComponent, WebIframeComponent],
})
export class TabsComponent {
  private readonly accounts = inject(AccountsService);
  private readonly engagement = inject(EngagementService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly layout = inject(LayoutService);
  private readonly navigation = inject(NavController);
  private readonly purchases = inject(PurchasesTabService);
  private readonly tabChange = inject(TabChangeService);
  private readonly tabsService = inject(TabsService);
  private readonly visits = inject(TabVisits);

  private readonly restore = inject(TabsRestoreService);

  /**
   * True once the account's tabs are loaded. Until then, the tab bar shows the tabs that an account of the same type
   * had at the last visit.
   */
  protected readonly areTabsKnown = computed(() => this.tabsService.currentTab().length > 0);
  protected readonly tabs = computed(() => {
    if (this.areTabsKnown() || this.restore.hasNoTabs()) return this.tabsService.currentTab();
    return knownTabsOf(this.accounts.planKind());
  });
  protected readonly openTab = computed(() => this.visits.openTab()?.tab);
  protected readonly tabName = computed(
    () => this.tabs().find(({ pageType }) => pageType === this.openTab())?.displayLabel,
  );
  protected readonly isDesktop = this.layout.isDesktop;
  protected readonly header = toSignal<HeaderProperties, HeaderProperties>(inject(HeaderService).propertiesObserver$, {
    initialValue: {},
  });

  /** Web page that a widget has opened. It covers the page of the tab. */
  protected readonly webView = linkedSignal<unknown, WebViewData | undefined>({
    source: () => [this.visits.path(), this.accounts.selectedAccountNumber()],
    computation: () => undefined,
  });
  /** True while something covers the page of the tab, such as the list of accounts in the header. */
  private readonly isCovered = linkedSignal({ source: this.visits.path, computation: () => false });
  /**
   * True while the device's keyboard is open. The tab bar is hidden then, because the keyboard would push it up over
   * the field.
   */
  private readonly hasKeyboard = signal(false);

  protected readonly isBarShown = computed(
    () => this.isOnTab() && this.tabs().length > 0 && !this.webView() && !this.isCovered() && !this.hasKeyboard(),
  );

  constructor() {
    void this.restore.restore();
    inject(BrowserHistoryService).closeFirst(this.webView);
    effect(() => {
      const kind = this.accounts.planKind();
      if (kind && this.areTabsKnown()) storeTabs(kind, this.tabsService.currentTab());
    });
    const platform = inject(Platform);
    if (!this.layout.isPlatformBrowser()) {
      merge(platform.keyboardDidShow.pipe(map(() => true)), platform.keyboardDidHide.pipe(map(() => false)))
        .pipe(takeUntilDestroyed())
        .subscribe((isUp) => this.hasKeyboard.set(isUp));
    }

    const events = inject(EventsService);
    merge(events.on('toggle_tabbar'), events.on('open_accounts'))
      .pipe(takeUntilDestroyed())
      .subscribe((state) => this.isCovered.set(state === 'hide'));
    events
      .on('selected_tab_change')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.tabChange.tabChange(this.openTab() ?? ''));
    events
      .on('load_iframe_event_handler')
      .pipe(takeUntilDestroyed())
      .subscribe((page) => {
        this.eventEmit.hideAlert();
        this.webView.set(page);
      });
    events
      .on('iframe_back_button_click')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.webView.set(undefined));
  }

  protected selectTab(tab: KnownTab): void {
    this.tabChange.tabChange(tab.pageType);
    const address = `/${this.accounts.getAccountTypeRoute()}/${tab.pageType}`;
    if (!this.purchases.opensOverTabs(tab)) {
      if (this.isDesktop()) void this.navigation.navigateRoot(address, { animated: false });
      else void this.navigation.navigateForward(address, { animated: false });
    }
    this.engagement.getUnviewedCardCount();
  }

  /**
   * Tells whether the tab bar is shown. Pages below a tab use the whole screen. So does the page of a tab that this
   * type of account doesn't have.
   */
  private isOnTab(): boolean {
    const tab = this.visits.shownTab()?.tab;
    return tab !== undefined && /^tab\d$/.test(this.tabsService.numberNameOf(tab));
  }
}

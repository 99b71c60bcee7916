import { Injectable, computed, inject } from '@angular/core';
import { Title } from '@angular/platform-browser';
import { NavigationEnd, Router } from '@angular/router';
import { filter, startWith } from 'rxjs';
import { AccountsService } from '../accounts/accounts.service';
import { DataEventsService } from '../events/data-events.service';
import { EventEmitService } from '../events/event-emit.service';
import { EventsService } from '../events/events.service';
import { pageNameOf } from '../names/page-name';
import { RouteNames, decodedPath } from '../names/routes';
import type { TabTemplate } from '../records/account';
import { SessionState } from '../state/session-state';
import { SETTINGS } from '../settings';
import { tabsArray } from '../storage/stored-keys';
import { PageTitlePrefix } from '../ui/page-titles';
import { tabNumberName } from './tab-names';
import { tabRouteOf } from './tab-paths';
import { componentsOf, tabsOf } from './template-tabs';

/** Tabs after the fifth are never shown. */
const MAX_TABS = 5;

/** Holds the tabs of the selected account, which its template describes, and tells which of them is open. */
@Injectable({ providedIn: 'root' })
export class TabsService {
  private readonly settings = inject(SETTINGS);
  private readonly router = inject(Router);
  private readonly title = inject(Title);
  private readonly accounts = inject(AccountsService);
  private readonly events = inject(EventsService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly session = inject(SessionState);

  /** Template of the selected account. Undefined until it has loaded, and after a failure. */
  readonly templateApiData = this.session.value<TabTemplate>();
  readonly currentTab = computed(() => tabsOf(this.templateApiData()).slice(0, MAX_TABS));

  private readonly latestTabRoute = this.session.value<string>();
  /**
   * Last segment of the open tab's route, such as "facturacion". On pages outside the tabs, the segment of the tab that
   * was open before.
   */
  readonly selectedTab = computed(() => this.latestTabRoute()?.split('/')[1] ?? '');
  /** Position of the selected tab, starting at 1. The position is 0 if the account doesn't have that tab. */
  readonly selectedTabNumber = computed(() => this.selectedTab() && this.getTabIndex(this.selectedTab()) + 1);

  constructor() {
    const pages = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    pages.pipe(startWith(undefined)).subscribe(() => {
      const route = this.openTabRoute();
      if (route) this.latestTabRoute.set(route);
    });
  }

  /**
   * Returns the route of the open tab, such as "movil/facturacion". On pages outside the tabs, returns the tab that was
   * open before, or else the first tab. Code that navigates but needs the route of the present tab must call this
   * method before it navigates.
   */
  selectedTabRoute(): string {
    return this.openTabRoute() ?? this.latestTabRoute() ?? this.getTabRoute(0);
  }

  /** Returns the address of the open tab or, if `words` are given, of a page below the tab. */
  pathUnderTab(...words: string[]): string {
    return ['', this.selectedTabRoute(), ...words].join('/');
  }

  /**
   * Converts the name of a tab into its number ("tab1" to "tab5"), which depends on the type of the selected account.
   * Returns other words unchanged.
   */
  numberNameOf(word: string): string {
    return tabNumberName(word, this.accounts.planKind() || 'home', this.settings.countryCode);
  }

  /**
   * Sets the template from which tabs and widgets are built, without leaving the open page. `undefined` removes the
   * tabs.
   */
  setTemplate(template: TabTemplate | undefined): void {
    this.templateApiData.set(template);
    this.dataEvents.setDataEvent('templates_api_data', template ?? null);
    tabsArray.set(
      tabsOf(template).map((tab) => ({
        tabName: tab.pageType,
        tabComponentArray: componentsOf(tab, 'NativeComponent'),
      })),
    );
  }

  /** Sets the account's template and opens one of its tabs, by default the first. */
  async setTabListFromTemplateApi(template: TabTemplate, route?: string): Promise<void> {
    this.setTemplate(template);
    this.eventEmit.hideAlert();
    await this.router.navigateByUrl(`/${route ?? this.getTabRoute(0)}`, { replaceUrl: true });
    this.publishTabChange();
  }

  /** Sets the account's template without leaving the open page, for example after a browser reload. */
  restoreTabList(template: TabTemplate): void {
    this.setTemplate(template);
    this.publishTabChange();
    this.dataEvents.setDataEvent('tab_reload', this.accounts.selectedAccountNumber());
  }

  getTabIndex(pageType: string): number {
    return this.currentTab().findIndex((tab) => tab.pageType === pageType.toLowerCase());
  }

  /** Returns the index of the tab that contains the widget, or −1. */
  getTabIndexBasedOnComponentName(component: string): number {
    return this.currentTab().findIndex((tab) => componentsOf(tab).includes(component));
  }

  /**
   * Returns the route of a tab. If no tab has this index, returns the route of the first tab, or of the list of
   * accounts if there are no tabs.
   */
  getTabRoute(index: number): string {
    const tab = this.currentTab()[index] ?? this.currentTab()[0];
    return tab ? `${this.accounts.getAccountTypeRoute()}/${tab.pageType}` : RouteNames.dashboard;
  }

  getTabByComponentName(component: string): string {
    return this.getTabRoute(this.getTabIndexBasedOnComponentName(component));
  }

  /** Returns the address of the tab that contains the widget. Empty if there is none. */
  getPathForComponentNamePage(component: string): string {
    const index = this.getTabIndexBasedOnComponentName(component);
    return index < 0 ? '' : `/${this.getTabRoute(index)}`;
  }

  /** Returns true if an address opens a tab of the account or a page below a tab. */
  isTabPathExists(path: string): boolean {
    const words = decodedPath(path).split('/');
    return this.currentTab().some((tab) => words.includes(tab.pageType));
  }

  getTabPageTitle(index: number): string {
    return PageTitlePrefix + (this.currentTab()[index]?.pageType ?? '');
  }

  setTabTitle(pageType: string): void {
    this.title.setTitle(this.getTabPageTitle(this.getTabIndex(pageType)));
  }

  /**
   * Reads the route of the open tab from the router. While a page is being created, `latestTabRoute` still contains the
   * tab that was open before.
   */
  private openTabRoute(): string | undefined {
    return tabRouteOf(decodedPath(this.router.url));
  }

  private publishTabChange(): void {
    this.events.publish('selected_tab_change', { tab: pageNameOf(this.router.url) });
  }
}

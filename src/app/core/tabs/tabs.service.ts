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
import { tabRouteOf } from './tab-place';
import { componentsOf, tabsOf } from './template-tabs';

/** Tabs after the fifth are never shown. */
const MAX_TABS = 5;

/** The tabs of the selected account, from its template, and which of them is open. */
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

  /** Nothing while there is none: before it is loaded, and after a failed load. */
  readonly templateApiData = this.session.value<TabTemplate>();
  readonly currentTab = computed(() => tabsOf(this.templateApiData()).slice(0, MAX_TABS));

  private readonly latestTabRoute = this.session.value<string>();
  /** The route word of the tab that the user is in or, outside the tabs, was in last. */
  readonly selectedTab = computed(() => this.latestTabRoute()?.split('/')[1] ?? '');
  /** Its place from 1; 0 for a word that is no tab of the account. */
  readonly selectedTabNumber = computed(() => this.selectedTab() && this.getTabIndex(this.selectedTab()) + 1);

  constructor() {
    const pages = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    pages.pipe(startWith(undefined)).subscribe(() => {
      const route = this.openTabRoute();
      if (route) this.latestTabRoute.set(route);
    });
  }

  /**
   * The route of the tab that the user is in, such as "movil/facturacion". The address tells it, so whoever leads
   * elsewhere passes the place along. Outside the tabs it is the last one, or else the first.
   */
  selectedTabRoute(): string {
    return this.openTabRoute() ?? this.latestTabRoute() ?? this.getTabRoute(0);
  }

  /** The address of a page below the open tab, or of the tab itself. */
  pathUnderTab(...words: string[]): string {
    return ['', this.selectedTabRoute(), ...words].join('/');
  }

  /** The number ("tab1" to "tab5") of a tab of the selected account; another word comes back as it is. */
  numberNameOf(word: string): string {
    return tabNumberName(word, this.accounts.getSelectedAccountType(), this.settings.countryCode);
  }

  /** Tabs and widgets show this template from now on, and the page stays; nothing takes them away. */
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

  /** Takes the account's template, and opens a tab of it: the first, if no other is named. */
  async setTabListFromTemplateApi(template: TabTemplate, route?: string): Promise<void> {
    this.setTemplate(template);
    this.eventEmit.hideAlert();
    await this.router.navigateByUrl(`/${route ?? this.getTabRoute(0)}`, { replaceUrl: true });
    this.publishTabChange();
  }

  /** Takes the template of a page that was reloaded, and stays. */
  restoreTabList(template: TabTemplate): void {
    this.setTemplate(template);
    this.publishTabChange();
    this.dataEvents.setDataEvent('tab_reload', this.accounts.selectedAccountNumber());
  }

  getTabIndex(pageType: string): number {
    return this.currentTab().findIndex((tab) => tab.pageType === pageType.toLowerCase());
  }

  /** The place of the tab that holds the widget; −1 when none does. */
  getTabIndexBasedOnComponentName(component: string): number {
    return this.currentTab().findIndex((tab) => componentsOf(tab).includes(component));
  }

  /** The first tab's route stands in for a place that has none, and the dashboard where there are no tabs. */
  getTabRoute(index: number): string {
    const tab = this.currentTab()[index] ?? this.currentTab()[0];
    return tab ? `${this.accounts.getAccountTypeRoute()}/${tab.pageType}` : RouteNames.dashboard;
  }

  getTabByComponentName(component: string): string {
    return this.getTabRoute(this.getTabIndexBasedOnComponentName(component));
  }

  /** The address of the tab that holds the widget; empty when none does. */
  getPathForComponentNamePage(component: string): string {
    const index = this.getTabIndexBasedOnComponentName(component);
    return index < 0 ? '' : `/${this.getTabRoute(index)}`;
  }

  /** Whether an address leads to a tab of the account, or to a page below one. */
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

  /** The address is already that of a page which is being made. */
  private openTabRoute(): string | undefined {
    return tabRouteOf(decodedPath(this.router.url));
  }

  private publishTabChange(): void {
    this.events.publish('selected_tab_change', { tab: pageNameOf(this.router.url) });
  }
}

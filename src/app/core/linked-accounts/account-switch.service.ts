import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { EngagementService } from '../analytics/engagement.service';
import { SurveyService } from '../analytics/survey.service';
import { TrackingService } from '../analytics/tracking.service';
import { ConfigurationApiService } from '../api/configuration-api.service';
import { ConsumptionApiService } from '../api/consumption-api.service';
import { failureText } from '../api/failure-text';
import { DataEventsService } from '../events/data-events.service';
import { EventEmitService } from '../events/event-emit.service';
import { EventsService } from '../events/events.service';
import { AccountOffersService } from '../offers/account-offers.service';
import type { TabTemplate, UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { AppStorageService } from '../storage/app-storage.service';
import { accountOfTab } from '../storage/stored-keys';
import { type AccountTab, componentsOf, tabsOf } from '../tabs/template-tabs';
import { TabsService } from '../tabs/tabs.service';
import { NavigatorService } from '../ui/navigator.service';
import { PageParts } from '../ui/page-parts';
import { ReadingService } from '../ui/reading.service';
import { getUpdatedSelectedAccount, isSameAccount } from '../accounts/account-rules';
import { AccountsService } from '../accounts/accounts.service';

/** Tab to open, identified by the last segment of its route, or by a widget or remote component that it contains. */
export type WantedTab = { tab: string } | { component: string } | { slug: string };

/**
 * Changes the selected account. No other code may do this, because the previous account's data must be removed, too.
 */
@Injectable({ providedIn: 'root' })
export class AccountSwitchService {
  private readonly accounts = inject(AccountsService);
  private readonly appStorage = inject(AppStorageService);
  private readonly configuration = inject(ConfigurationApiService);
  private readonly consumption = inject(ConsumptionApiService);
  private readonly data = inject(DataService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly engagement = inject(EngagementService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly events = inject(EventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly offers = inject(AccountOffersService);
  private readonly parts = inject(PageParts);
  private readonly reading = inject(ReadingService);
  private readonly router = inject(Router);
  private readonly survey = inject(SurveyService);
  private readonly tabs = inject(TabsService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  constructor() {
    this.dataEvents.getDataEvent('changes_account_based_on_data').subscribe((request) => {
      const [account, staysOnPage] = request ?? [];
      if (!account) return;
      this.dataEvents.setDataEvent('changes_account_based_on_data', null);
      void this.switchTo(account, { staysOnPage });
    });
    this.events.subscribe('RELOAD_TAB', () => void this.reloadTemplate());
  }

  /**
   * Opens an account on its first tab, or on the tab `wanted`. Returns false if the account has no such tab. Returns
   * undefined if the user has chosen another account meanwhile, or the session has ended. Rejects if the template can't
   * be loaded.
   */
  async open(account: UserAccount, wanted?: WantedTab): Promise<boolean | undefined> {
    const template = this.tabs.templateApiData();
    if (template && this.isOpen(account)) return this.showTab(template, wanted);
    const selected = this.select(account);
    const opened = this.openTab(selected, { wanted });
    // Load the offers in the background, because the tab can open without them.
    if (account.businessUnit !== 'home') void this.offers.getAvailableOffers();
    return opened;
  }

  /**
   * Switches to another account from any page. If the template of the selected account failed to load, loads it again.
   */
  async switchTo(account: UserAccount, { staysOnPage = false } = {}): Promise<void> {
    if (account.maintenanceMode || this.isOpen(account)) return;
    const open = async () => {
      const formerTab = this.tabs.pathUnderTab();
      const selected = this.select(account);
      this.events.publish('event', 'cancel');
      this.engagement.getUnviewedCardCount();
      this.tracking.segmentTrack('Account Selected');

      // Leave a page below a tab, because it shows data of the previous account.
      const left = staysOnPage ? Promise.resolve() : this.leaveFor(formerTab);
      const announced = left.then(() => {
        this.announce(selected);
        return this.router.url;
      });
      try {
        await this.openTab(selected, { ready: announced });
        if (this.showsOffers()) void this.offers.getAvailableOffers();
      } catch (failure) {
        await announced;
        const isWanted = () => this.data.selectedAccount() === selected;
        if (this.parts.openOnceConnected(failure, () => isWanted() && this.switchTo(account, { staysOnPage: true })))
          return;
        this.eventEmit.showAlert(this.translate.instant(failureText(failure)), 'error');
      }
    };
    await this.reading.during(open, { hasOutlines: true });
  }

  isOpen(account: UserAccount): boolean {
    return this.tabs.templateApiData() !== undefined && isSameAccount(account, this.data.selectedAccount());
  }

  /** Selects an account, after removing all data of the previous one. */
  private select(account: UserAccount): UserAccount {
    this.tabs.setTemplate(undefined);
    this.offers.changeAccount();

    const selected = getUpdatedSelectedAccount(account);
    this.data.selectedAccount.set(selected);
    accountOfTab.set(selected);
    this.appStorage.setIntoStorage('is_selected_account', selected).catch(console.error);
    this.survey.setMedaliaFormData();
    this.events.publish('account_type', selected);
    return selected;
  }

  private showsOffers(): boolean {
    const isOn = this.accounts.featureAll(['prepaid', 'postpaid', 'hybrid', 'home']);
    return isOn && this.tabs.getTabIndexBasedOnComponentName('RechargeTypeComponent') >= 0;
  }

  private async leaveFor(tab: string): Promise<void> {
    if (this.router.url !== tab) await this.navigator.root(tab);
  }

  private announce(selected: UserAccount): void {
    if (this.data.selectedAccount() !== selected) return;
    this.events.publish('account_type', selected);
    this.events.publish('toggle_tabbar', 'show');
  }

  /**
   * Loads the template of the account and opens a tab. Ignores the answer, or its failure, if another account has been
   * selected meanwhile.
   */
  private async openTab(
    selected: UserAccount,
    { wanted, ready }: { wanted?: WantedTab; ready?: Promise<string> },
  ): Promise<boolean | undefined> {
    const isCurrent = () => this.data.selectedAccount() === selected;
    try {
      const template = await this.configuration.getAccountTemplatesDataFromApi();
      const page = await ready;
      if (!template || !isCurrent()) return undefined;
      if (page !== undefined && page !== this.router.url) {
        // If the user has opened another page meanwhile, leave it open. The tabs are ready when the user returns to
        // them.
        this.tabs.setTemplate(template);
        return undefined;
      }
      // Request the balance before the tab that shows it opens, to save time. Skip this if the user has switched
      // accounts (`ready` is set), because the tab may already be open then.
      if (!ready && opensWithBalance(template, wanted)) this.consumption.preloadBalance();
      const isThere = await this.showTab(template, wanted);
      this.tracking.segmentTrack('Services Details Loaded');
      return isThere;
    } catch (failure) {
      if (isCurrent()) throw failure;
      return undefined;
    }
  }

  /** Opens the wanted tab, or the first one if the account doesn't have it. Returns whether the wanted tab exists. */
  private async showTab(template: TabTemplate, wanted?: WantedTab): Promise<boolean> {
    const tabs = tabsOf(template);
    if (!tabs.length) throw new Error('The template has no tab to open');
    const tab = findWantedTab(tabs, wanted);
    const route = tab && `${this.accounts.getAccountTypeRoute()}/${tab.pageType}`;
    await this.tabs.setTabListFromTemplateApi(template, route);
    return tab !== undefined || !wanted;
  }

  /**
   * Loads the account's template again after the user has entered or created their password without leaving the open
   * page. The back end may now offer more tabs and widgets.
   */
  private async reloadTemplate(): Promise<void> {
    const selected = this.data.selectedAccount();
    if (!selected) return;
    const template = await this.configuration.getAccountTemplatesDataFromApi().catch(() => undefined);
    if (template && this.data.selectedAccount() === selected) this.tabs.setTemplate(template);
  }
}

function opensWithBalance(template: TabTemplate, wanted?: WantedTab): boolean {
  const tabs = tabsOf(template);
  const opened = findWantedTab(tabs, wanted) ?? tabs[0];
  return opened !== undefined && componentsOf(opened).includes('HybridBalanceComponent');
}

const findWantedTab = (tabs: readonly AccountTab[], wanted?: WantedTab): AccountTab | undefined =>
  wanted && tabs.find((tab) => isWanted(tab, wanted));

function isWanted(tab: AccountTab, wanted: WantedTab): boolean {
  if ('tab' in wanted) return tab.pageType === wanted.tab;
  if ('component' in wanted) return componentsOf(tab).includes(wanted.component);
  return tab.items.some(({ data }) => data?.slug === wanted.slug);
}

import { Injectable, computed, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { failureText } from '@core/api/failure-text';
import { EventEmitService } from '@core/events/event-emit.service';
import { DataService } from '@core/state/data.service';
import { TabsService } from '@core/tabs/tabs.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageParts } from '@core/ui/page-parts';
import { ReadingService } from '@core/ui/reading.service';
import { TabVisits } from './tab-visits.service';

/** Loads the tabs of the selected account after a reload, because only the account is stored, not its tabs. */
@Injectable({ providedIn: 'root' })
export class TabsRestoreService {
  private readonly accounts = inject(AccountsService);
  private readonly configuration = inject(ConfigurationApiService);
  private readonly data = inject(DataService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly loading = inject(LoadingService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly parts = inject(PageParts);
  private readonly tabs = inject(TabsService);
  private readonly translate = inject(TranslateService);
  private readonly visits = inject(TabVisits);

  private readonly isComing = computed(
    () => this.loading.isLoading() || this.reading.isReading() || this.parts.isOpening(),
  );
  /** True if the account's tabs could not be loaded, after a reload or after the user has selected another account. */
  readonly hasNoTabs = computed(
    () => this.data.selectedAccount() !== undefined && !this.tabs.templateApiData() && !this.isComing(),
  );

  async restore(): Promise<void> {
    if (!this.tabs.templateApiData()) await this.load();
  }

  async load(): Promise<void> {
    const account = this.data.selectedAccount();
    const former = this.tabs.templateApiData();
    const isWanted = () => this.data.selectedAccount() === account && this.tabs.templateApiData() === former;
    if (!account) return;
    try {
      const load = () => this.configuration.getAccountTemplatesDataFromApi();
      const template = await this.reading.during(load, { hasOutlines: true });
      if (!template || !isWanted()) return;
      this.tabs.restoreTabList(template);
      await this.leaveForeignTab();
    } catch (failure) {
      if (!isWanted() || this.parts.openOnceConnected(failure, () => this.restore())) return;
      this.eventEmit.showAlert(this.translate.instant(failureText(failure)), 'error');
    }
  }

  /**
   * Opens the account's first tab if the address names a tab that the account doesn't have. This happens with old
   * addresses, and after the user has selected another account. Lines and home accounts have tabs of the same name, so
   * the type of the account is compared, too.
   */
  private async leaveForeignTab(): Promise<void> {
    const open = this.visits.openTab();
    if (!open) return;
    if (open.root !== this.accounts.getAccountTypeRoute() || this.tabs.getTabIndex(open.tab) < 0) {
      await this.navigator.root(`/${this.tabs.getTabRoute(0)}`, undefined, { replaceUrl: true });
    }
  }
}

import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { listOf } from '@core/format/values';
import type { ViewDidLeave, ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { TranslatePipe } from '@ngx-translate/core';
import { type Subscription, filter } from 'rxjs';
import { AccountSwitchService } from '@core/linked-accounts/account-switch.service';
import { LinkedAccountsService } from '@core/linked-accounts/linked-accounts.service';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { EventsService } from '@core/events/events.service';
import { ZendeskService } from '@core/help/zendesk.service';
import { DeepLinkService } from '@core/links/deep-link.service';
import { NetworkConsentService } from '@core/network/network-consent.service';
import { AccountOffersService } from '@core/offers/account-offers.service';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { SessionState } from '@core/state/session-state';
import { entersPassword } from '@core/session/password-flow';
import { UserInfoService } from '@core/session/user-info.service';
import { dashboardHandOver } from '@core/ui/hand-overs';
import { TabsService } from '@core/tabs/tabs.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageParts } from '@core/ui/page-parts';
import { PageService } from '@core/ui/page.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { ReadingService } from '@core/ui/reading.service';
import { TabheaderOutlineComponent } from '@shared/account-header/tabheader-outline.component';
import { OutlineComponent } from '@shared/outline/outline.component';
import { PageOutlineComponent } from '@shared/outline/page-outline.component';
import { TabBarComponent } from '@shared/tab-bar/tab-bar.component';
import { HeaderComponent } from '@shared/header/header.component';
import { AccountChangesService } from './account-changes.service';
import { AccountListComponent } from './account-list/account-list.component';
import { AppExitService } from './app-exit.service';
import { arrivalMessage } from './arrival';
import { bannerIn } from './banner';
import { NoAccountsComponent } from './no-accounts/no-accounts.component';
import { placeholdersFor } from './placeholders';
import { reloadTriggers } from './reload-triggers';
import { accountToOpen } from './single-account';

/**
 * Page "Mis servicios", which lists the accounts that are linked to the user. If there is only one, it opens at once.
 */
@Component({
  selector: 'kelda-dashboard',
  imports: [
    AccountListComponent,
    AlertComponent,
    HeaderComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    NoAccountsComponent,
    OutlineComponent,
    PageOutlineComponent,
    TabBarComponent,
    TabheaderOutlineComponent,
    TranslatePipe,
  ],
  templateUrl: './dashboard.component.html',
  styleUrls: ['../../shared/tab-bar/frame.scss', './dashboard.component.scss'],
})
export class DashboardComponent implements ViewWillEnter, ViewWillLeave, ViewDidLeave {
  protected readonly accountChanges = inject(AccountChangesService);
  private readonly accountSwitch = inject(AccountSwitchService);
  private readonly appExit = inject(AppExitService);
  private readonly data = inject(DataService);
  private readonly deepLinks = inject(DeepLinkService);
  private readonly events = inject(EventsService);
  private readonly layout = inject(LayoutService);
  private readonly linkedAccounts = inject(LinkedAccountsService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly networkConsent = inject(NetworkConsentService);
  private readonly offers = inject(AccountOffersService);
  private readonly page = inject(PageService);
  private readonly parts = inject(PageParts);
  private readonly tabs = inject(TabsService);
  private readonly tracking = inject(TrackingService);

  private readonly alert = viewChild.required(AlertComponent);
  protected readonly banner = bannerIn(this.alert);

  /** Accounts of the user. Undefined until the first load has ended. */
  protected readonly accounts = signal<readonly UserAccount[] | undefined>(undefined);
  private readonly opensByItself = signal(false);
  protected readonly isShown = computed(() => this.accounts() !== undefined && !this.opensByItself());
  protected readonly placeholders = computed(() =>
    this.isShown() ? {} : placeholdersFor(this.accounts() ?? this.data.accountList(), this.staysOnList()),
  );
  protected readonly isDesktop = this.layout.isDesktop;
  protected readonly displayName = inject(UserInfoService).displayName;

  /**
   * Number that changes whenever the user enters or leaves the page, so that answers of an earlier visit can be
   * ignored.
   */
  private visit = 0;
  private isVisited = false;
  /**
   * First request for the accounts. It starts before the page is drawn, because drawing takes a while on a cheap phone.
   */
  private firstLoad? = this.linkedAccounts.getAccounts();
  /** True if the list of accounts must stay open. Otherwise, the account of a user who has only one opens at once. */
  private readonly staysOnList = signal(false);
  private backButton?: Subscription;

  constructor() {
    // If the first request for the accounts fails, do nothing here: `loadAccounts` waits for the same request and
    // handles its failure.
    this.firstLoad?.catch(() => undefined);
    inject(ZendeskService).callZendeskScript();
    inject(SurveyService).setMedaliaFormData();
    reloadTriggers()
      .pipe(
        filter(() => this.isVisited),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.reload());
    // End the visit together with the session, because Ionic's event for leaving the page may arrive only after the
    // next user has signed in. It would then delete the deep link that this user has followed.
    inject(SessionState)
      .ended.pipe(takeUntilDestroyed())
      .subscribe(() => this.endVisit());
  }

  ionViewWillEnter(): void {
    this.visit++;
    this.isVisited = true;
    this.events.publish('toggle_tabbar', 'hide');
    this.data.selectedAccount.set(undefined);
    this.offers.reset();
    this.backButton = this.appExit.followBackButton();

    const handedOver = this.navigator.received(dashboardHandOver) ?? {};
    const outcome = arrivalMessage(handedOver);
    if (outcome) this.banner.showOutcome(outcome);
    else this.banner.hide();
    // Keep the list open, even with only one account, if the user asked for it or has to read a message above it.
    if (handedOver.isFromMoreOptions || outcome) this.staysOnList.set(true);
    void this.getAccounts();
  }

  ionViewWillLeave(): void {
    this.backButton?.unsubscribe();
    // Delete the deep link that waits to be opened, unless the user leaves to sign in again: it opens when they return.
    if (this.isVisited && !entersPassword(this.page.getCurrentScreen())) this.deepLinks.dropWaitingLink();
    // Deselect an account whose tabs are still loading. Otherwise it would open over the page that the user has gone
    // to.
    if (!this.tabs.templateApiData()) this.data.selectedAccount.set(undefined);
    this.endVisit();
  }

  ionViewDidLeave(): void {
    this.opensByItself.set(false);
  }

  protected doRefresh(refresher: IonRefresher): void {
    this.reload();
    void refresher.complete();
  }

  protected async openAccounts(account: UserAccount): Promise<void> {
    const { billingType, businessUnit, billingAccountId, msisdn, maintenanceMode } = account;
    const fields = {
      journey: 'services',
      plan_type: billingType,
      business_category: businessUnit,
      contract_id: billingAccountId,
      msisdn,
      maintenance: maintenanceMode,
    };
    this.tracking.segmentTrack('Service Clicked', fields);
    if (maintenanceMode) return;
    this.banner.hide();
    const { visit } = this;
    try {
      await this.reading.during(() => this.accountSwitch.open(account), { hasOutlines: !this.isShown() });
    } catch (failure) {
      const openAgain = () => visit === this.visit && this.openAccounts(account);
      if (this.parts.openOnceConnected(failure, openAgain)) return;
      this.banner.showError(failureText(failure), () => void this.openAccounts(account));
    }
  }

  protected async syncAccountsList(): Promise<void> {
    const isSynced = await this.accountChanges.syncAccounts();
    if (isSynced === undefined) return;
    const outcome = arrivalMessage({ isSyncAPISuccess: isSynced, isSyncAPIFailure: !isSynced });
    if (outcome) this.banner.showOutcome(outcome);
  }

  /** Loads the accounts again, and hides the message about the previous attempt. */
  private reload(): void {
    this.banner.hide();
    void this.getAccounts();
  }

  private endVisit(): void {
    this.visit++;
    this.isVisited = false;
  }

  private getAccounts(): Promise<void> {
    return this.reading.during(() => this.loadAccounts(), { hasOutlines: !this.isShown() });
  }

  private async loadAccounts(): Promise<void> {
    const { visit } = this;
    const address = this.page.getCurrentScreen();
    try {
      const load = this.firstLoad ?? this.linkedAccounts.getAccounts();
      this.firstLoad = undefined;
      const answer = await load.finally(() => void this.networkConsent.getLocationPopup());
      if (!answer || visit !== this.visit) return;
      const accounts = listOf(answer.data?.accountList);
      const { infoMessage } = answer.config ?? {};
      const info = infoMessage?.show && infoMessage.value ? infoMessage : undefined;
      const single = accountToOpen(accounts, this.staysOnList() || info !== undefined);
      this.opensByItself.set(single !== undefined);
      this.accounts.set(accounts);
      if (info) this.banner.showInfo(info);
      const isLinkDone = await this.openKeptLink(accounts);
      if (single && !isLinkDone) await this.openAccounts(single);
    } catch (failure) {
      const loadAgain = () => visit === this.visit && this.getAccounts();
      if (visit !== this.visit || this.parts.openOnceConnected(failure, loadAgain)) return;
      this.handleAccountsAPIFailure();
    } finally {
      // Show the list, unless the app is opening another page: the list stays hidden until that page appears.
      if (this.page.getCurrentScreen() === address) this.opensByItself.set(false);
    }
  }

  /**
   * Opens the deep link that the user followed. Returns false if there is none, or if none of the accounts can open it.
   * If the user has a single account, the app may then open that account.
   */
  private async openKeptLink(accounts: readonly UserAccount[]): Promise<boolean> {
    try {
      return await this.deepLinks.openKeptLink(accounts);
    } catch (failure) {
      this.banner.showError(failureText(failure));
      return true;
    }
  }

  /** Shows that the accounts could not be loaded. A list that was loaded earlier stays on the screen. */
  private handleAccountsAPIFailure(): void {
    this.accounts.set(this.data.accountList() ?? []);
    this.banner.showError('DASHBOARD.ACCOUNT_API_FAILURE', () => void this.getAccounts());
  }
}

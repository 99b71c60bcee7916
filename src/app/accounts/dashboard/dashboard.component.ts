import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { listOf } from '@core/format/values';
import type { ViewDidLeave, ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { NetworkInfo } from '@platform/device-info';
import { DeviceShell } from '@platform/device-shell';
import { EMPTY, type Observable, type Subscription, filter, merge, switchMap, timer } from 'rxjs';
import { AccountSwitchService } from '@core/linked-accounts/account-switch.service';
import { AccountSyncService } from '@core/linked-accounts/account-sync.service';
import { LinkedAccountsService } from '@core/linked-accounts/linked-accounts.service';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { BrowserService } from '@core/browser/browser.service';
import type { AlertKind } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import { ZendeskService } from '@core/help/zendesk.service';
import { DeepLinkService } from '@core/links/deep-link.service';
import { RouteNames } from '@core/names/routes';
import { NetworkConsentService } from '@core/network/network-consent.service';
import { AccountOffersService } from '@core/offers/account-offers.service';
import type { InfoMessage, UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { SessionState } from '@core/state/session-state';
import { entersPassword } from '@core/session/password-flow';
import { SessionEndService } from '@core/session/session-end.service';
import { TokensService } from '@core/session/tokens.service';
import { UserInfoService } from '@core/session/user-info.service';
import { unlink } from '@core/storage/stored-keys';
import { getSelectedAccountType } from '@core/accounts/account-rules';
import { knownTabsOf } from '@core/tabs/known-tabs';
import { dashboardHandOver } from '@core/ui/hand-overs';
import { TabsService } from '@core/tabs/tabs.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageParts } from '@core/ui/page-parts';
import { PageService } from '@core/ui/page.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { connectionNotice } from '@shared/alert/page-alerts';
import { ReadingService } from '@core/ui/reading.service';
import { TabheaderOutlineComponent } from '@shared/account-header/tabheader-outline.component';
import { OutlineComponent } from '@shared/outline/outline.component';
import { PageOutlineComponent } from '@shared/outline/page-outline.component';
import { TabBarComponent } from '@shared/tab-bar/tab-bar.component';
import { HeaderComponent } from '@shared/header/header.component';
import { AccountListComponent } from './account-list/account-list.component';
import { arrivalMessage } from './arrival';
import { NoAccountsComponent } from './no-accounts/no-accounts.component';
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
  private readonly accountSwitch = inject(AccountSwitchService);
  private readonly accountSync = inject(AccountSyncService);
  private readonly browser = inject(BrowserService);
  private readonly data = inject(DataService);
  private readonly deepLinks = inject(DeepLinkService);
  private readonly events = inject(EventsService);
  private readonly layout = inject(LayoutService);
  private readonly linkedAccounts = inject(LinkedAccountsService);
  private readonly loading = inject(LoadingService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly networkConsent = inject(NetworkConsentService);
  private readonly offers = inject(AccountOffersService);
  private readonly page = inject(PageService);
  private readonly parts = inject(PageParts);
  private readonly platform = inject(Platform);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly shell = inject(DeviceShell);
  private readonly survey = inject(SurveyService);
  private readonly tabs = inject(TabsService);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly zendesk = inject(ZendeskService);

  private readonly alert = viewChild.required(AlertComponent);

  /** Accounts of the user. Undefined until the first load has ended. */
  protected readonly accounts = signal<readonly UserAccount[] | undefined>(undefined);
  private readonly opensByItself = signal(false);
  protected readonly isShown = computed(() => this.accounts() !== undefined && !this.opensByItself());
  /**
   * Accounts of the last visit. They determine the placeholders: entries of a list, or tabs if a single account will
   * open.
   */
  protected readonly expectedAccounts = computed(() => {
    if (this.isShown()) return undefined;
    const accounts = this.accounts() ?? this.data.accountList();
    return accounts && { accounts, single: accountToOpen(accounts, this.staysOnList()) };
  });
  protected readonly expectedRows = computed(() => {
    const { accounts, single } = this.expectedAccounts() ?? {};
    return single || !accounts?.length ? undefined : accounts;
  });
  protected readonly expectedTabs = computed(() => {
    const single = this.expectedAccounts()?.single;
    const tabs = single && knownTabsOf(getSelectedAccountType(single));
    return tabs?.length ? tabs : undefined;
  });
  protected readonly isDesktop = this.layout.isDesktop;
  protected readonly displayName = inject(UserInfoService).displayName;

  /** Action of the banner's button. */
  private alertAction: () => void = () => undefined;
  /** Changes whenever the user enters or leaves the page, so that answers of an earlier visit can be ignored. */
  private visit = 0;
  private isVisited = false;
  /** The first request starts before the page is drawn, which takes a while on a cheap phone. */
  private firstLoad? = this.linkedAccounts.getAccounts();
  /** True if the user wants to see the list, so that a single account doesn't open by itself. */
  private readonly staysOnList = signal(false);
  private backButton?: Subscription;

  constructor() {
    // `loadAccounts` handles the failure. This only prevents the error for an unhandled rejection.
    this.firstLoad?.catch(() => undefined);
    connectionNotice(this.alert);
    this.zendesk.callZendeskScript();
    this.survey.setMedaliaFormData();
    this.reloadOnReturn();
    // End the visit with the session, too: the event for leaving the page may arrive after the next user has signed in,
    // perhaps with a deep link that waits for them.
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
    if (this.layout.getPlatform() === 'android') {
      this.backButton = this.platform.backButton.subscribeWithPriority(0, () => this.leaveApp());
    }

    const handedOver = this.navigator.received(dashboardHandOver) ?? {};
    const outcome = arrivalMessage(handedOver);
    if (outcome) this.showAlert(outcome.type, this.translate.instant(outcome.text));
    else this.alert().hideAlert();
    // The list stays open from now on, also when the user returns to it.
    if (handedOver.isFromMoreOptions || outcome) this.staysOnList.set(true);
    void this.getAccounts();
  }

  ionViewWillLeave(): void {
    this.backButton?.unsubscribe();
    // Keep the deep link while the user signs in again: it opens when they return.
    if (this.isVisited && !entersPassword(this.page.getCurrentScreen())) this.deepLinks.forget();
    // An account whose tabs are still loading must not open over the page that the customer has gone to.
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
    this.alert().hideAlert();
    const { visit } = this;
    try {
      await this.reading.during(() => this.accountSwitch.open(account), { hasOutlines: !this.isShown() });
    } catch (failure) {
      const openAgain = () => visit === this.visit && this.openAccounts(account);
      if (this.parts.openOnceConnected(failure, openAgain)) return;
      this.showAlert('error', this.translate.instant(failureText(failure)), {
        text: this.translate.instant('TRANSACTION.RETRY_BUTTON'),
        action: () => void this.openAccounts(account),
      });
    }
  }

  protected async syncAccountsList(): Promise<void> {
    const isSynced = await this.loading.during('dashboard-6', () => this.accountSync.syncAccounts());
    if (isSynced === undefined) return;
    const outcome = arrivalMessage({ isSyncAPISuccess: isSynced, isSyncAPIFailure: !isSynced });
    if (outcome) this.showAlert(outcome.type, this.translate.instant(outcome.text));
  }

  protected addServices(): void {
    this.tracking.segmentTrack('Add a New Service Clicked');
    if (this.tokens.isHEOTPUserLoggedIn()) return void this.continueAddServices();
    unlink.set('false');
    void this.navigator.forward(`/${RouteNames.addServices}`, undefined, { replaceUrl: true });
  }

  protected runAlertAction(): void {
    this.alertAction();
  }

  /** Asks users without a password to sign in again, because only a full session can link accounts. */
  private continueAddServices(): Promise<void> {
    const texts = {
      title: this.translate.instant('ADD_SERVICES.ACCOUNT_LINK_ALERT.TITLE'),
      message: this.translate.instant('ADD_SERVICES.ACCOUNT_LINK_ALERT.MESSAGE'),
      cancel: 'CANCELAR',
      confirm: 'INGRESAR',
    };
    return this.sessionEnd.showLogoutConfirmationAlert(texts, true);
  }

  /** Loads the accounts again. The message about the last load is no longer valid. */
  private reload(): void {
    this.alert().hideAlert();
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
      if (info) this.displayInfoMessage(info);
      const isLinkDone = await this.openKeptLink(accounts);
      if (single && !isLinkDone) await this.openAccounts(single);
    } catch (failure) {
      const loadAgain = () => visit === this.visit && this.getAccounts();
      if (visit !== this.visit || this.parts.openOnceConnected(failure, loadAgain)) return;
      this.handleAccountsAPIFailure();
    } finally {
      // If the page of an account is opening, the list stays hidden until then.
      if (this.page.getCurrentScreen() === address) this.opensByItself.set(false);
    }
  }

  /** Opens the deep link that the user followed. It takes precedence over a single account, even if it fails. */
  private async openKeptLink(accounts: readonly UserAccount[]): Promise<boolean> {
    try {
      return await this.deepLinks.openKept(accounts);
    } catch (failure) {
      this.showAlert('error', this.translate.instant(failureText(failure)));
      return true;
    }
  }

  /** Shows that the accounts could not be loaded. A list that was loaded earlier stays on the screen. */
  private handleAccountsAPIFailure(): void {
    this.accounts.set(this.data.accountList() ?? []);
    this.showAlert('error', this.translate.instant('DASHBOARD.ACCOUNT_API_FAILURE'), {
      text: this.translate.instant('TRANSACTION.RETRY_BUTTON'),
      action: () => void this.getAccounts(),
    });
  }

  private displayInfoMessage({ value, action }: InfoMessage): void {
    const { show, label, url, type } = action ?? {};
    const open = () => void this.browser.openBrowser(url, label ?? '', type === 'externalLink' ? '_system' : undefined);
    this.showAlert('info', value ?? '', show ? { text: label || 'VER DETALLES', action: open } : undefined);
  }

  private showAlert(type: AlertKind, text: string, button?: { text: string; action: () => void }): void {
    this.alertAction = button?.action ?? (() => undefined);
    this.alert().show(type, text, { primaryButton: button && { text: button.text } });
  }

  /**
   * Handles the back button of Android: it closes the chat, if that is open, or else the app, because there is no
   * previous page.
   */
  private leaveApp(): void {
    if (this.zendesk.isZendeskOpen()) void this.zendesk.toggleZendesk();
    else this.shell.exitApp();
  }

  /**
   * Loads the accounts again when the connection has been back for a while, when the user returns to the app on a
   * device, or when a deep link arrives.
   */
  private reloadOnReturn(): void {
    const network = inject(NetworkInfo);
    // Widgets and pages that wait for the connection load again by themselves.
    const isBack = () => network.isOnline() && !this.parts.isOpening();
    const reconnected = network.changes.pipe(switchMap(() => (isBack() ? timer(3000) : EMPTY)));
    const resumed: Observable<unknown> = this.layout.isPlatformBrowser() ? EMPTY : this.platform.resume;
    merge(reconnected, resumed, this.events.on('link_received'))
      .pipe(
        filter(() => this.isVisited),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.reload());
  }
}

/*
 * Serves as the page of several tabs, whose differences come from the route's data. Pulling down
 * and retrying both end in a restore of the tabs, but only a pull also resets the offers and sets
 * a new refresh time. Each time the page is entered, it may scroll to the top and, on a tab that
 * holds bills, confirm a new automatic payment.
 */
import { Component, inject, linkedSignal, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { ViewWillEnter } from '@ionic/angular/common';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { DataEventsService } from '@core/events/data-events.service';
import { AccountOffersService } from '@core/offers/account-offers.service';
import { tabHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { pageAlerts } from '@shared/alert/page-alerts';
import { MasterComponentComponent } from '@shared/widget-host/master-component.component';
import type { TabPage } from '../tab-pages';
import { TabsRestoreService } from '../tabs-restore.service';

/**
 * Page of a tab. It shows the widgets that the account's template lists for the tab. The user can pull it down to load
 * fresh data.
 */
@Component({
  selector: 'kelda-tab-page',
  templateUrl: './tab-page.component.html',
  styles: `
    .nothing {
      margin: var(--space-6) 0 0;
      text-align: center;
    }
  `,
  imports: [
    AlertComponent,
    IonButton,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    MasterComponentComponent,
    TranslatePipe,
  ],
})
export class TabPageComponent implements ViewWillEnter {
  private readonly dataEvents = inject(DataEventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly offers = inject(AccountOffersService);
  protected readonly tabsRestore = inject(TabsRestoreService);
  private readonly translate = inject(TranslateService);
  /**
   * Route data is untyped, so the compiler doesn't check that the route really provides a TabPage
   * under this key. It is read once, when the component is created.
   */
  private readonly page: TabPage = inject(ActivatedRoute).snapshot.data['page'];
  private readonly alert = viewChild.required(AlertComponent);
  private readonly content = viewChild.required(IonContent);

  protected readonly account = inject(AccountsService).selectedAccountNumber;
  /**
   * Time at which the user last pulled the page down for fresh data, in milliseconds. Cleared when they select another
   * account.
   */
  protected readonly refreshedAt = linkedSignal<string, number | ''>({
    source: this.account,
    // Runs again whenever the account number changes, which discards the time set by refresh(). A
    // pull on one account therefore doesn't count as a refresh of the next one.
    computation: () => '',
  });

  constructor() {
    pageAlerts(this.alert);
  }

  /**
   * Ionic keeps pages alive and calls this on every entry, whereas the constructor runs only once.
   * Checks that must be repeated on each visit belong here.
   */
  ionViewWillEnter(): void {
    if (this.navigator.received(tabHandOver)) void this.content().scrollToTop();
    if (this.page.holdsBill) void this.confirmAutoPayment();
  }

  protected retry(): void {
    this.alert().hideAlert();
    void this.tabsRestore.restore();
  }

  protected pull(refresher: IonRefresher): void {
    this.refresh();
    // Closes the pull indicator at once, without waiting for the restore that refresh() has
    // started.
    void refresher.complete();
  }

  private refresh(): void {
    this.alert().hideAlert();
    // Tabs without this mark, such as the billing tab, leave the loaded offers alone.
    if (this.page.holdsOffers) this.offers.reset();
    this.refreshedAt.set(Date.now());
    void this.tabsRestore.restore();
  }

  private async confirmAutoPayment(): Promise<void> {
    // Takes a single value and unsubscribes, so repeated visits don't pile up subscriptions.
    const enrolment = await firstValueFrom(this.dataEvents.getDataEvent('add_card_for_auto_payment'));
    if (!enrolment) return;
    // Clear the event before showing the message. A later visit that reads null stops at the check
    // above, so the same enrolment isn't confirmed twice.
    this.dataEvents.setDataEvent('add_card_for_auto_payment', null);
    // An empty message also falls back to the translated text, which ?? would not do.
    const text = enrolment.message || this.translate.instant('AUTOPAY.SUCCESS_ENROLLMENT_MESSAGE');
    this.alert().show('success', text);
  }
}

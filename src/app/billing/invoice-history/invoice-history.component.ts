/*
 * Shows the invoices that another page has handed over, or requests them if there are none. The
 * loader's answer feeds a chain of computed values: the invoices, the months in which they end,
 * the two chosen months and finally the filtered list. On each entry, the page compares the time
 * of the last payment with the one it noted, and loads anew if they differ.
 */
import { Component, computed, inject, linkedSignal, viewChild } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { HeaderService } from '@core/events/header.service';
import { listOf } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import type { Invoice } from '@core/records/billing';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageTitles } from '@core/ui/page-titles';
import { AlertComponent } from '@shared/alert/alert.component';
import { pageAlerts } from '@shared/alert/page-alerts';
import { ApiErrorCardComponent } from '@shared/error-card/api-error-card.component';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { NO_HISTORY } from '../bill-files.service';
import { allFiles } from '../invoices/invoice-files';
import { invoicesHandOver, requireNoFailure, noInvoicesCard } from '../invoices/invoice-history';
import { InvoiceListComponent } from '../invoices/invoice-list.component';
import { type Month, invoicesWithin, monthsOf } from './invoice-months';

/** Lists all invoices of the account, or those of a range of months, with all their files. */
@Component({
  selector: 'kelda-invoice-history',
  imports: [
    AlertComponent,
    ApiErrorCardComponent,
    InvoiceListComponent,
    IonContent,
    NavigateWebBackComponent,
    TranslatePipe,
    WidgetCardComponent,
  ],
  templateUrl: './invoice-history.component.html',
  styleUrl: './invoice-history.component.scss',
})
export class InvoiceHistoryComponent implements ViewWillEnter {
  private readonly api = inject(ConsumptionApiService);
  private readonly header = inject(HeaderService);
  private readonly listsFiles = countryRules[inject(SETTINGS).countryCode].invoicesListFiles;
  private readonly paidAt = inject(PurchaseStateService).paidAt;
  private readonly alert = viewChild.required(AlertComponent);
  protected readonly isDesktop = inject(LayoutService).isDesktop;
  protected readonly title = PageTitles.invoiceHistory;

  /** Invoices that the widget had loaded. Undefined if the page was opened in another way, such as a reload. */
  private handed = inject(NavigatorService).received(invoicesHandOver)?.invoices;
  /**
   * Value of `paidAt` for which the list was last loaded. `ionViewWillEnter` compares it with the
   * current one to notice a payment made since.
   */
  private loadedAfter = this.paidAt();

  protected readonly loader = widgetLoader({
    // The handed invoices take precedence over a request, so they must be cleared before a load
    // can bring new ones.
    request: async () => this.handed ?? requireNoFailure(await this.api.getBillingAccountHistory()),
    failureText: () => NO_HISTORY,
  });
  private readonly history = computed(() => (this.loader.hasFailed() ? undefined : this.loader.answer()));
  protected readonly errorCard = computed(() => noInvoicesCard(this.history()));
  private readonly invoices = computed(() => listOf(this.history()?.data?.invoiceList));

  // All invoices are shown until a month is chosen, even those without a date.
  protected readonly months = computed(() => monthsOf(this.invoices()));
  protected readonly from = linkedSignal<Month[], string | undefined>({
    source: this.months,
    // Drops the chosen month whenever the list of months is computed anew, because the new
    // invoices may not include it.
    computation: () => undefined,
  });
  /**
   * Offers only ends that make a useful range. With 2025-12, 2026-01 and 2026-03, a start of
   * 2026-01 leaves 2026-01 and 2026-03. Without a start, the earliest month is left out.
   */
  protected readonly toMonths = computed(() => {
    const from = this.from();
    return from ? this.months().filter(({ key }) => key >= from) : this.months().slice(1);
  });
  protected readonly to = linkedSignal<Month[], string | undefined>({
    source: this.months,
    computation: () => undefined,
  });
  protected readonly filteredInvoices = computed(() => invoicesWithin(this.invoices(), this.from(), this.to()));

  protected readonly filesOf = (invoice: Invoice) => allFiles(invoice, this.history() ?? {}, this.listsFiles);

  constructor() {
    // Passes the query itself, not its value, because a required query can't be read before the
    // view exists.
    pageAlerts(this.alert);
  }

  ionViewWillEnter(): void {
    this.header.showPageTitle(this.title);
    // On the first entry the values are equal unless a payment came in between, so the list isn't
    // loaded twice.
    if (this.paidAt() === this.loadedAfter) return;
    this.loadedAfter = this.paidAt();
    // Without this, the request would return the handed invoices again, which date from before the
    // payment.
    this.handed = undefined;
    void this.loader.load();
  }

  protected chooseFrom(month: string): void {
    this.from.set(month);
    const to = this.to();
    // Keeps the range from being reversed, which would match no invoice: if the end is 2026-01 and
    // the new start 2026-03, the end becomes 2026-03.
    if (to && to < month) this.to.set(month);
  }
}

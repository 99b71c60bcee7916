/*
 * Loads the account's billing history and derives everything on the widget from that one answer
 * through computed signals. An answer that counts as a failure makes the request reject, so the
 * loader offers another try, while an account without invoices gets a card. The country's rule
 * `invoicesListFiles` decides how many invoices appear and which files they offer. The full answer
 * is handed to the page with all invoices, which can then show it without a new request.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { getLabel, listOf } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import { RouteNames } from '@core/names/routes';
import type { Invoice, InvoiceHistory } from '@core/records/billing';
import { SETTINGS } from '@core/settings';
import { TabsService } from '@core/tabs/tabs.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { ApiErrorCardComponent } from '@shared/error-card/api-error-card.component';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { NO_HISTORY } from '../bill-files.service';
import { BillReportsService } from '../bill-reports.service';
import { firstFiles, hasMoreFiles } from '../invoices/invoice-files';
import { invoicesHandOver, requireNoFailure, noInvoicesCard } from '../invoices/invoice-history';
import { InvoiceListComponent } from '../invoices/invoice-list.component';

/**
 * Number of invoices that the widget shows in countries where each invoice has its own list of files. Another page
 * shows all invoices.
 */
const FIRST_INVOICES = 3;

/** Lists the account's invoices, each with its details and its most important files. */
@Component({
  selector: 'kelda-account-statement',
  imports: [ApiErrorCardComponent, InvoiceListComponent, TranslatePipe, WidgetCardComponent],
  templateUrl: './account-statement.component.html',
  styleUrl: './account-statement.component.scss',
})
export class AccountStatementComponent {
  private readonly api = inject(ConsumptionApiService);
  private readonly listsFiles = countryRules[inject(SETTINGS).countryCode].invoicesListFiles;
  private readonly navigator = inject(NavigatorService);
  private readonly reports = inject(BillReportsService);
  private readonly tabs = inject(TabsService);
  private readonly translate = inject(TranslateService);

  protected readonly loader = widgetLoader({
    request: async () => requireNoFailure(await this.api.getBillingAccountHistory()),
    // The loader is told only about the request to hide the widget. For any other card the answer
    // counts as loaded, and `errorCard` provides the card.
    noData: (answer) => (noInvoicesCard(answer)?.type === 'hide' ? 'hide' : undefined),
    failureText: () => NO_HISTORY,
    onAnswer: (answer) => this.reports.historyLoaded(answer),
  });

  /**
   * After a failed load there is no history, whatever `answer()` holds, so the signals below fall
   * back to their defaults.
   */
  private readonly history = computed(() => (this.loader.hasFailed() ? undefined : this.loader.answer()));
  protected readonly errorCard = computed(() => noInvoicesCard(this.history()));
  protected readonly config = computed(() => this.history()?.config);
  protected readonly heading = computed(() => getLabel(this.config()?.title, 'Historial de facturas'));
  private readonly allInvoices = computed(() => listOf(this.history()?.data?.invoiceList));
  /**
   * With four invoices the widget shows three and offers the rest; with exactly three it offers
   * nothing more. Where invoices don't list their files, all of them appear here.
   */
  protected readonly hasMoreInvoices = computed(() => this.listsFiles && this.allInvoices().length > FIRST_INVOICES);
  protected readonly invoices = computed(() =>
    this.listsFiles ? this.allInvoices().slice(0, FIRST_INVOICES) : this.allInvoices(),
  );

  protected readonly filesOf = (invoice: Invoice) => firstFiles(invoice, this.history() ?? {}, this.listsFiles);
  /**
   * An empty text means that the invoice has no further files to offer. An empty label from the
   * back end is replaced by the translated one.
   */
  protected readonly moreLabelOf = (invoice: Invoice) => {
    if (!hasMoreFiles(invoice, this.listsFiles)) return '';
    const label: string = this.translate.instant('BILLINGHISTORY.ANOTHER_DOCUMENTS');
    return this.config()?.actions?.showDetail?.label || label;
  };

  protected openMoreDetails(): void {
    const invoices: InvoiceHistory | undefined = this.history();
    const path = this.tabs.pathUnderTab(RouteNames.invoiceHistory);
    // Passes on the untrimmed answer, including its `config`. Without a loaded history nothing
    // opens.
    if (invoices) void this.navigator.forward(path, invoicesHandOver.of({ invoices }));
  }
}

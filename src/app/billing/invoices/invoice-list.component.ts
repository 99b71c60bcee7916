/*
 * Shows the invoices that the parent passes in and keeps at most one of them open. The parent also
 * supplies the functions that tell an invoice's files and link label, so this component loads no
 * list itself. A press on a file goes through `press` to `BillFilesService`, whose events are
 * passed on to `BillReportsService`, and a returned notice becomes an alert.
 */
import { Component, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { getFormattedValue } from '@core/format/values';
import type { Invoice } from '@core/records/billing';
import { OnePress } from '@shared/forms/one-press';
import { BillFilesService } from '../bill-files.service';
import { BillReportsService, type FileEvent } from '../bill-reports.service';
import type { OfferedFile } from './invoice-files';

/**
 * The order here is the order of the rows. `satisfies` makes the compiler reject a name that
 * `Invoice` doesn't have.
 */
const details = [
  'invoiceId',
  'invoiceAmount',
  'dueAmount',
  'billingCycle',
  'dueDate',
  'description',
  'invoiceType',
] as const satisfies readonly (keyof Invoice)[];

/** Lists invoices. The user can open one at a time to see its details and files. */
@Component({
  selector: 'kelda-invoice-list',
  imports: [TranslatePipe],
  templateUrl: './invoice-list.component.html',
  styleUrl: './invoice-list.component.scss',
})
export class InvoiceListComponent {
  private readonly eventEmit = inject(EventEmitService);
  private readonly files = inject(BillFilesService);
  private readonly reports = inject(BillReportsService);
  protected readonly press = new OnePress();
  /**
   * Read once on creation, so a later change of the account type doesn't affect an existing list.
   */
  private readonly isHome = inject(AccountsService).selectedAccountType() === 'home';

  readonly invoices = input.required<readonly Invoice[]>();
  readonly filesOf = input.required<(invoice: Invoice) => readonly OfferedFile[]>();
  /** Returns the label of the link that leads to the invoice's other files. Empty if there are no others. */
  readonly moreLabelOf = input<(invoice: Invoice) => string>(() => '');
  readonly more = output();

  /**
   * Holds the invoice object itself and is compared by identity, so an equal copy of the invoice
   * doesn't count as open.
   */
  protected readonly opened = signal<Invoice | undefined>(undefined);
  protected readonly periodId = this.isHome ? 'periodValueHome' : 'periodValueNotHome';

  protected periodOf(invoice: Invoice): string | number {
    const own = getFormattedValue(invoice, this.isHome ? 'period' : 'billingPeriod');
    // `||` also skips empty texts: without a period the invoice's number is shown, and without a
    // number the word "Factura".
    return own || getFormattedValue(invoice, 'invoiceId') || 'Factura';
  }

  protected rowsOf(invoice: Invoice) {
    // An empty array adds nothing to the result, so a detail that is missing or not marked `show`
    // leaves no gap.
    return details.flatMap((name) => {
      const { show, label, formattedValue } = invoice[name] ?? {};
      return show ? [{ name, label, text: formattedValue }] : [];
    });
  }

  protected onRecordClick(invoice: Invoice): void {
    const isOpen = this.opened() === invoice;
    this.opened.set(isOpen ? undefined : invoice);
    // Only opening is reported, not closing.
    if (!isOpen) this.reports.invoiceOpened(invoice);
  }

  protected openFile(file: OfferedFile, invoice: Invoice): void {
    void this.press.run(() => this.showFile(file, invoice));
  }

  private async showFile(file: OfferedFile, invoice: Invoice): Promise<void> {
    this.eventEmit.hideAlert();
    const period = this.files.getPeriod(invoice);
    // The period is determined once, so all events of this file carry the same one.
    const report = (event: FileEvent) => this.reports.invoiceFileEvent(event, invoice, period);
    const notice = await this.files.openFile(file, invoice, report);
    if (notice) this.eventEmit.showAlert(notice.message, notice.type);
  }
}

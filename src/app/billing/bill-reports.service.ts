/*
 * Turns bills, invoices and their failures into analytics events and sends them through
 * TrackingService. Events about the current bill depend on the type of the selected account,
 * because home accounts and other accounts keep comparable facts in different fields. The sums due
 * go through `amountIn`, which reads them with the money of the configured country. The service
 * keeps no state between calls, so its methods can be called in any order.
 */
import { Injectable, inject } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { getErrorSegmentObject, getEventTypeValue } from '@core/analytics/failure-fields';
import { NeverFails } from '@core/analytics/never-fails';
import { TrackingService } from '@core/analytics/tracking.service';
import { getAmountFromCurrency } from '@core/format/amounts';
import { moneyOf, sumIn } from '@core/format/money';
import { getFormattedValue, listOf } from '@core/format/values';
import type { BackendValue } from '@core/records/backend';
import type { CurrentBill, Invoice, InvoiceHistory } from '@core/records/billing';
import { SETTINGS } from '@core/settings';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';
import type { BillPart } from './billing-card/payment-choice';
import { noDataNotice } from './no-data';

/**
 * Value of `journey` for events about viewing bills and downloading files. Events about paying use
 * "bill payment" instead.
 */
const BILLS = 'billing & invoices';

/**
 * Steps that BillFilesService passes to the callback of `openFile`. A failure is no member,
 * because `downloadFailed` reports it together with its reason.
 */
export type FileEvent = 'Download Clicked' | 'Download Succeeded';

/**
 * `satisfies` makes the compiler demand an entry for each BillPart, so a new part can't be
 * reported without a name.
 */
const selections = { total: 'total', partial: 'partial amount' } as const satisfies Record<BillPart, string>;

/** Sends the analytics events of bills and invoices. */
@Injectable({ providedIn: 'root' })
@NeverFails
export class BillReportsService {
  private readonly accounts = inject(AccountsService);
  /**
   * Looked up once, when the service is created, because the country comes from the settings and
   * not from the account.
   */
  private readonly money = moneyOf[inject(SETTINGS).countryCode];
  private readonly tracking = inject(TrackingService);

  /** Reports to analytics that the bill was shown, or that its file was requested or received. */
  billEvent(event: 'Billing Loaded' | FileEvent, answer: CurrentBill): void {
    // An answer without data still produces an event, with the status "not delinquent" and the
    // amount 0.
    const data = answer.data ?? {};
    const isHome = this.isHome();
    // A home bill is identified by its invoice and period, other bills by the billing account and
    // the billing cycle. Both go out under the same field names.
    const known = {
      due_date: data.dueDate?.value,
      invoice_id: (isHome ? data.invoiceId : data.billingAccountId)?.value,
      invoice_period: (isHome ? data.period : data.billingCycle)?.value,
      invoice_count: data.dueInvoicesCount?.value,
    };
    // Empty values in `known` are left out of the event, and so is a count of 0. The status and
    // the amount are added separately, so they are present even if the amount is 0. Only the
    // boolean true counts as delinquent.
    this.tracking.segmentTrack(event, {
      invoice_status: data.isDelinquent?.value === true ? 'delinquent' : 'not delinquent',
      invoice_amount: this.amountIn(data.dueAmount) ?? 0,
      ...Object.fromEntries(Object.entries(known).filter(([, value]) => value)),
      journey: BILLS,
    });
  }

  /**
   * BillFilesService calls this only if it could read a reason from the failed response. `journey`
   * comes after the spread, so it wins over an error field of the same name.
   */
  downloadFailed(reason: unknown, invoice: { invoiceId?: BackendValue | null } | null | undefined): void {
    this.tracking.segmentTrack('Download Failed', {
      ...getErrorSegmentObject(reason, String(getFormattedValue(invoice, 'invoiceId'))),
      journey: BILLS,
    });
  }

  /**
   * The separator stays even if one half is missing: the title "A" without a message is reported
   * as "A - ".
   */
  noData({ type: kind, title, message }: ApiErrorCardData): void {
    const fields = {
      error_event: kind,
      message: `${title?.value ?? ''} - ${message ?? ''}`,
      event_type: getEventTypeValue(kind),
    };
    this.tracking.segmentTrack('Message Displayed', fields);
  }

  historyLoaded(history: InvoiceHistory): void {
    // A history for which `noDataNotice` returns a notice is reported as a displayed message
    // instead of a loaded history, so one call sends one kind of event, not both.
    const noData = noDataNotice(history);
    if (noData) return this.noData(noData);
    const count = listOf(history.data?.invoiceList).length;
    this.tracking.segmentTrack('Billing History Loaded', { invoice_count: count, journey: BILLS });
  }

  /**
   * Sends the formatted values, whereas `invoiceFileEvent` sends the raw invoice number and the
   * amount read by `amountIn`.
   */
  invoiceOpened({ invoiceAmount, invoiceId, hasPayment }: Invoice): void {
    const fields = {
      journey: BILLS,
      invoice_amount: invoiceAmount?.formattedValue,
      invoice_id: invoiceId?.formattedValue,
      invoice_status: hasPayment?.formattedValue,
    };
    this.tracking.segmentTrack('Invoice Details Clicked', fields);
  }

  /**
   * Reports to analytics that the file of an invoice was requested or received. `period` is the text that identifies
   * the invoice.
   */
  invoiceFileEvent(event: FileEvent, { invoiceId, invoiceAmount }: Invoice, period: string): void {
    const fields = { invoice_period: period, invoice_id: invoiceId?.value, journey: BILLS };
    // A click is reported without the key `invoice_amount`. A received file has the key, even if
    // no amount could be read and its value is undefined.
    const amount = event === 'Download Clicked' ? {} : { invoice_amount: this.amountIn(invoiceAmount) };
    this.tracking.segmentTrack(event, { ...fields, ...amount });
  }

  billFailed(answer: CurrentBill): void {
    this.tracking.segmentTrack('Billing Failed', getErrorSegmentObject(answer));
  }

  /**
   * For home accounts the status is the formatted text of `hasPayment`, for others the raw value
   * of `isDelinquent`. Missing values stay undefined here, while `paymentClicked` replaces them
   * with "" or 0.
   */
  partSelected(part: BillPart, { data }: CurrentBill): void {
    const fields = {
      invoice_status: this.isHome() ? data?.hasPayment?.formattedValue : data?.isDelinquent?.value,
      amount_selection: selections[part],
      due_date: data?.dueDate?.value,
      invoice_amount: this.amountIn(data?.dueAmount),
      journey: 'bill payment',
    };
    this.tracking.segmentTrack('Payment Amount Selected', fields);
  }

  /**
   * `invoice_amount` is the whole sum due, and `payment_amount` is what the customer pays now. For
   * a part of 12.50 from a bill of 30, they are 30 and 12.50.
   */
  paymentClicked(part: BillPart, amount: number | string, { data }: CurrentBill): void {
    const fields = {
      invoice_status: data?.hasPayment?.value ?? '',
      due_date: data?.dueDate?.value ?? '',
      invoice_amount: this.amountIn(data?.dueAmount) ?? 0,
      payment_amount: getAmountFromCurrency(amount),
      invoice_id: data?.invoiceId?.value ?? '',
      invoice_period: data?.period?.value ?? '',
      amount_selection: selections[part],
      journey: 'bill payment',
    };
    this.tracking.segmentTrack('Invoice Payment Clicked', fields);
  }

  /** Reads an amount in any of the forms that the back end uses. */
  private amountIn(field: BackendValue | null | undefined): number | string | undefined {
    // Undefined if `sumIn` finds no sum. Callers that must send a number add `?? 0` themselves.
    return sumIn(field, this.money)?.amount;
  }

  /**
   * Asked again for each event, because this service outlives a change of the selected account.
   */
  private isHome(): boolean {
    return this.accounts.selectedAccountType() === 'home';
  }
}

/*
 * Reports to analytics how the customer views, downloads and pays the current bill. Each method
 * picks values from the bill, and most pass them through `fieldsOf`, because `segmentTrack` takes
 * a list of fields here. The type of the selected account decides which values describe the bill.
 * Nothing is kept between calls.
 */
import { Injectable, inject } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { getErrorSegmentObject, getEventTypeValue } from '@core/analytics/failure-fields';
import { fieldsOf } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import { getAmountFromCurrency } from '@core/format/amounts';
import type { CurrentBill } from '@core/records/billing';
import type { BillPart } from './payment-choice';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';

/**
 * Names of the parts as analytics receive them: "partial" is sent as "partial amount".
 */
const selections = { total: 'total', partial: 'partial amount' } as const satisfies Record<BillPart, string>;

/** What analytics are told of the current bill. */
@Injectable({ providedIn: 'root' })
export class BillReportsService {
  private readonly accounts = inject(AccountsService);
  private readonly tracking = inject(TrackingService);

  /** The bill was shown, or its file was asked for or received. */
  bill(event: 'Billing Loaded' | 'Download Clicked' | 'Download Succeeded', answer: CurrentBill): void {
    // Lets an event go out even if the answer has no data. Its amount is then 0.
    const data = answer.data ?? {};
    const isHome = this.isHome();
    // Other accounts than home ones have their billing account and billing cycle sent as the
    // invoice and its period.
    const known = {
      due_date: data.dueDate?.value,
      invoice_id: (isHome ? data.invoiceId : data.billingAccountId)?.value,
      invoice_period: (isHome ? data.period : data.billingCycle)?.value,
      invoice_count: data.dueInvoicesCount?.value,
    };
    // Entries of `known` without a value are dropped before the conversion, so a count of 0
    // doesn't appear, while an amount of 0 does.
    this.tracking.segmentTrack(
      event,
      fieldsOf({
        invoice_status: data.isDelinquent?.value === true ? 'delinquent' : 'not delinquent',
        invoice_amount: data.dueAmount?.value ?? 0,
        ...Object.fromEntries(Object.entries(known).filter(([, value]) => value)),
        journey: 'billing & invoices',
      }),
    );
  }

  downloadFailed(reason: unknown, { data }: CurrentBill): void {
    // Passes undefined for a missing number, because `String` would turn it into the word
    // "undefined".
    const invoice = data?.invoiceId?.value;
    // Both parts are lists, so they are joined with an array spread instead of an object spread.
    this.tracking.segmentTrack('Download Failed', [
      ...getErrorSegmentObject(reason, invoice ? String(invoice) : undefined),
      ...fieldsOf({ journey: 'billing & invoices' }),
    ]);
  }

  /**
   * Title and message share one field. A missing half becomes empty text, but the hyphen between
   * them remains.
   */
  noData({ type: kind, title, message }: ApiErrorCardData): void {
    const fields = {
      error_event: kind,
      message: `${title?.value ?? ''} - ${message ?? ''}`,
      event_type: getEventTypeValue(kind),
    };
    this.tracking.segmentTrack('Message Displayed', fieldsOf(fields));
  }

  billFailed(answer: CurrentBill): void {
    this.tracking.segmentTrack('Billing Failed', getErrorSegmentObject(answer));
  }

  /**
   * The status comes from a different field for home accounts, and as formatted text instead of a
   * raw value. Missing values aren't replaced.
   */
  partSelected(part: BillPart, { data }: CurrentBill): void {
    const fields = {
      invoice_status: this.isHome() ? data?.hasPayment?.formattedValue : data?.isDelinquent?.value,
      amount_selection: selections[part],
      due_date: data?.dueDate?.value,
      invoice_amount: data?.dueAmount?.value,
      journey: 'bill payment',
    };
    this.tracking.segmentTrack('Payment Amount Selected', fieldsOf(fields));
  }

  /**
   * Unlike `partSelected`, fills gaps with "" or 0. The amount may be a text with a currency, so
   * `getAmountFromCurrency` converts it, while `invoice_amount` remains the whole sum due.
   */
  paymentClicked(part: BillPart, amount: number | string, { data }: CurrentBill): void {
    const fields = {
      invoice_status: data?.hasPayment?.value ?? '',
      due_date: data?.dueDate?.value ?? '',
      invoice_amount: data?.dueAmount?.value ?? 0,
      payment_amount: getAmountFromCurrency(amount),
      invoice_id: data?.invoiceId?.value ?? '',
      invoice_period: data?.period?.value ?? '',
      amount_selection: selections[part],
      journey: 'bill payment',
    };
    this.tracking.segmentTrack('Invoice Payment Clicked', fieldsOf(fields));
  }

  /**
   * Reads the selected account at the time of the event, since the customer can switch accounts
   * while the service lives.
   */
  private isHome(): boolean {
    return this.accounts.selectedAccountType() === 'home';
  }
}

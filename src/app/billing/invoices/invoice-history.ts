import { refusalIn } from '@core/api/verdict';
import type { InvoiceHistory } from '@core/records/billing';
import { listOf } from '@core/format/values';
import { HandOver } from '@core/ui/navigator.service';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';
import { noDataNotice } from '../no-data';

/** Passes the invoices from the widget to the page with all invoices, so that they aren't loaded again. */
export const invoicesHandOver = new HandOver<{ invoices: InvoiceHistory }>();

const icon = { src: 'assets/imgs/invoices-no-data.png', height: 31, width: 24 };

/** Returns the message that is shown if the account has no invoices. */
export function noInvoicesCard(history: InvoiceHistory | undefined): ApiErrorCardData | undefined {
  const card = noDataNotice(history);
  if (card) return card.type === 'empty' ? { ...card, icon } : card;
  if (!history || listOf(history.data?.invoiceList).length) return undefined;
  const { title, message } = history.config ?? {};
  return { type: 'empty', title, message: message || 'Aún no tienes facturas.', icon };
}

/** Throws if the answer contains a failure. The back end sends failures with the status 200, too. */
export function requireNoFailure(history: InvoiceHistory | undefined): InvoiceHistory | undefined {
  if (!history || noDataNotice(history) || (history.data && !refusalIn(history))) return history;
  throw Object.assign(new Error('No invoices'), { error: history.error });
}

import { refusalIn } from '@core/api/verdict';
import type { InvoiceHistory } from '@core/records/billing';
import { listOf } from '@core/format/values';
import { HandOver } from '@core/ui/navigator.service';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';
import { noDataOf } from '../no-data';

/** From the card to the page of all invoices, so that it need not load them again. */
export const invoicesHandOver = new HandOver<{ invoices: InvoiceHistory }>();

const icon = { src: 'assets/imgs/invoices-no-data.png', height: 31, width: 24 };

/** What stands in place of the invoices. */
export function withoutInvoices(history: InvoiceHistory | undefined): ApiErrorCardData | undefined {
  const card = noDataOf(history);
  if (card) return card.type === 'empty' ? { ...card, icon } : card;
  if (!history || listOf(history.data?.invoiceList).length) return undefined;
  const { title, message } = history.config ?? {};
  return { type: 'empty', title, message: message || 'Aún no tienes facturas.', icon };
}

/** The back end fails inside a 200. */
export function checked(history: InvoiceHistory | undefined): InvoiceHistory | undefined {
  if (!history || noDataOf(history) || (history.data && !refusalIn(history))) return history;
  throw Object.assign(new Error('No invoices'), { error: history.error });
}

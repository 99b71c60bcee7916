/*
 * Lists the invoices of a line and serves the files that belong to them. Both parts take their
 * invoices from `invoicesOf`, so an id from the list can be used in the address of a file. One
 * rule of the country, `invoicesListFiles`, decides the name of the list's endpoint, the download
 * actions and the shape of each entry, and these three have to change together. The files are made
 * up on request from the invoice's id and total.
 */
import type { Invoice, InvoiceFileOption, InvoiceHistory } from '@core/records/billing';
import { countryRules } from '../../src/app/core/names/countries';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { dateText, isoDay, link, shown, shownMoney } from '../back-ends/values';
import { moneyText } from '../countries';
import { refuse } from '../http/endpoints';
import { invoicesOf, type BilledInvoice, type Line } from '../world/lines';

/** Declares the endpoints for the invoices of an account and their files. */
export function invoiceHistoryRoutes({ app, files, world }: BackEnds): void {
  const { invoicesListFiles } = countryRules[world.country];
  const resource = invoicesListFiles ? 'historyinvoices' : 'invoices';
  app.get(`/api/v2.0/:accountType/billing/:holder/:number/${resource}?_format=json`, (call): InvoiceHistory => {
    const line = call.ownLineCheckingType();
    // If the line has no bill, tell the app to hide the list of invoices: the card for the bill already explains why
    // there is none.
    return line.bill ? history(line, invoicesListFiles) : { data: { noData: { value: 'hide' } } };
  });

  // Finds the invoice for a file request, or refuses with 404. The search covers only the caller's
  // own line, so the id of another line's invoice counts as unknown. An invoice whose file is lost
  // still appears in the list; only its download is refused, with a message of its own.
  const billed = (call: CustomerCall): BilledInvoice => {
    const invoice = invoicesOf(call.ownLine()).find(({ invoiceId }) => invoiceId === call.path['invoice']);
    if (!invoice) throw refuse(404, 'No encontramos esta factura.');
    if (invoice.isFileLost) throw refuse(404, 'El archivo de esta factura ya no está disponible.');
    return invoice;
  };
  // Declares one route per kind of file. `billed` runs before the response is built, so a refusal
  // never turns into a file with an error inside.
  const file = (kind: string, type: string, write: (invoice: BilledInvoice) => string) =>
    files.get(
      `/api/v2.0/billing/:number/invoices/:invoice/${kind}?_format=json`,
      (call) => new Response(write(billed(call)), { headers: { 'content-type': type } }),
    );
  const page = ({ invoiceId, total }: BilledInvoice) => pdf(`${invoiceId}: ${moneyText(world.country, total)}`);
  file('pdf', 'application/pdf', page);
  file(
    'xml',
    'text/xml',
    ({ invoiceId, total }) => `<?xml version="1.0"?>\n<factura id="${invoiceId}" total="${total}"/>\n`,
  );
  // Belongs to the `kude` entry that `listed` adds for Paraguay. Without this route that entry
  // would lead nowhere.
  if (world.country === 'PY') file('kude', 'application/pdf', page);
}

function history(line: Line, invoicesListFiles: boolean): InvoiceHistory {
  const { account } = line;
  // `{invoiceId}` has no dollar sign, so it goes into the answer literally, as does
  // `{pathExtension}` below. One address thus serves the whole list, and the app fills in the
  // values of the chosen invoice.
  const file = `/api/v2.0/billing/${account.msisdn ?? account.billingAccountId}/invoices/{invoiceId}`;
  const actions = invoicesListFiles
    ? { download: { url: `${file}/{pathExtension}` }, showAll: link('Ver todas') }
    : {
        downloadUrl: { ...link('Descargar PDF'), url: `${file}/pdf` },
        tertiaryAction: { ...link('Descargar XML'), url: `${file}/xml` },
      };
  return {
    data: { invoiceList: invoicesOf(line).map((invoice) => listed(line, invoice, invoicesListFiles)) },
    config: { title: shown('Historial de facturas'), actions: { ...actions, showDetail: link('Más archivos') } },
  };
}

function listed({ account, country }: Line, invoice: BilledInvoice, invoicesListFiles: boolean): Invoice {
  const { invoiceId, total, due, month, dueDate } = invoice;
  // Day 0 of the next month is the last day of this one, whatever its length: for February 2024 it
  // gives 29 February. December works too, because month 12 rolls over to January of the next year
  // and day 0 steps back to 31 December.
  const [start, end] = [month, new Date(month.getFullYear(), month.getMonth() + 1, 0)];
  const period = shown(month.toLocaleDateString('es', { month: 'long', year: 'numeric' }), 'Periodo');
  // The name of the month goes into `billingPeriod` for mobile accounts and into `period` for
  // others, never both. The files come either as a list of options or as two switches, whose
  // addresses are then in the actions of `history`.
  return {
    invoiceId: shown(invoiceId, 'Factura'),
    invoiceAmount: shownMoney(country, total, 'Monto'),
    dueAmount: shownMoney(country, due, 'Monto pendiente'),
    billingCycle: {
      ...shown('', 'Ciclo'),
      value: { startDateTime: dateText(start), endDateTime: isoDay(end) },
      formattedValue: `${dateText(start)} - ${dateText(end)}`,
    },
    dueDate: shown(dateText(dueDate), 'Vence el'),
    hasPayment: { value: !due, formattedValue: due ? 'Pendiente' : 'Pagada', show: true },
    ...(account.businessUnit === 'mobile' ? { billingPeriod: period } : { period }),
    ...(invoicesListFiles
      ? { downloadFile: country === 'PY' ? [kude, ...options] : options }
      : { downloadUrl: { value: true }, tertiaryAction: { value: true } }),
  };
}

/**
 * `pathExt` is the last part of the file's address, so it has to equal the kind in the route.
 * Lower case matters for `KUDE`, which is served under `kude`.
 */
const option = (extensionType: string, label: string, buttonLabel: string, download = false): InvoiceFileOption => ({
  show: true,
  label,
  buttonLabel,
  extensionType,
  pathExt: extensionType.toLowerCase(),
  download,
});
const options = [option('pdf', 'Factura', 'Ver PDF'), option('xml', 'Factura electrónica', 'Guardar XML', true)];
const kude = option('KUDE', 'Comprobante KUDE', 'Guardar KUDE', true);

/** Creates a PDF file with one line of text. */
function pdf(text: string): string {
  // Text position in PDF counts from the bottom left corner. On the page of 595 by 842 units
  // below, 60 and 760 put the line near the top left, in the font that the page's resources call
  // `F1`.
  const stream = `BT /F1 18 Tf 60 760 Td (${text}) Tj ET`;
  return [
    '%PDF-1.4',
    '1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj',
    '2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj',
    '3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>endobj',
    `4 0 obj<</Length ${stream.length}>>stream\n${stream}\nendstream endobj`,
    '5 0 obj<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>endobj',
    'trailer<</Root 1 0 R>>',
    '%%EOF',
  ].join('\n');
}

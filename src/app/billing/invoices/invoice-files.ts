import { listOf } from '@core/format/values';
import type { Invoice, InvoiceFileAction, InvoiceFileOption, InvoiceHistory } from '@core/records/billing';
import type { BillFile } from '../bill-files.service';

/** File of an invoice, with the id, texts and icon of the button that opens it. */
export interface OfferedFile extends BillFile {
  /** Beginning of the id of the button that opens the file. */
  id: string;
  label: string;
  /** Word on the button that says what it does with the file, such as "open". */
  action?: string;
  icon?: string;
}

/**
 * Files that an invoice may have, in countries whose invoices don't list them. The ids of KUDE and XML are swapped, but
 * stay as they are, because tools outside the app rely on them.
 */
const kinds = [
  { name: 'downloadUrl', type: 'pdf', id: 'onClickPdfButton', label: 'PDF' },
  { name: 'secondaryAction', type: 'kude', id: 'onClickXmlButton', label: 'KUDE' },
  { name: 'tertiaryAction', type: 'xml', id: 'onClickKudeButton', label: 'XML' },
] as const satisfies readonly { name: InvoiceFileAction; type: string; id: string; label: string }[];

const hasFile = (invoice: Invoice, name: InvoiceFileAction): boolean => Boolean(invoice[name]?.value);

const optionsOf = ({ downloadFile }: Invoice): InvoiceFileOption[] => listOf(downloadFile).filter(({ show }) => show);

function optionFile(option: InvoiceFileOption, history: InvoiceHistory): BillFile {
  return {
    type: option.extensionType || option.pathExt || 'pdf',
    url: history.config?.actions?.download?.url,
    pathExtension: option.pathExt,
    isOnlySaved: option.download === true,
  };
}

/** Returns all files of the invoice. */
export function allFiles(invoice: Invoice, history: InvoiceHistory, listsFiles: boolean): OfferedFile[] {
  if (listsFiles) {
    return optionsOf(invoice).map((option) => ({
      ...optionFile(option, history),
      id: 'onClickPdfButton',
      label: option.label || option.buttonLabel || 'Factura',
      action: option.buttonLabel || 'BILLINGHISTORY.OPEN',
      icon: iconOf(option.pathExt),
    }));
  }
  return kinds
    .filter(({ name }) => hasFile(invoice, name))
    .map(({ name, type, id, label }) => {
      const action = history.config?.actions?.[name];
      const url = action?.url;
      return { type, url, id, label: action?.label || label, action: 'BILLINGHISTORY.OPEN', icon: iconOf(type) };
    });
}

/**
 * Returns the files that the widget offers for an invoice. The page with all invoices also offers the invoice's other
 * files.
 */
export function firstFiles(invoice: Invoice, history: InvoiceHistory, listsFiles: boolean): OfferedFile[] {
  const id = 'onClickPdfButton';
  if (listsFiles) {
    return optionsOf(invoice)
      .slice(0, 1)
      .map((option) => {
        const label = option.buttonLabel || option.label || 'Descargar factura';
        return { ...optionFile(option, history), id, label };
      });
  }
  return kinds.slice(0, 2).flatMap(({ name, type, label }) => {
    const action = history.config?.actions?.[name];
    return action?.show ? [{ type, url: action.url, id, label: action.label || label }] : [];
  });
}

export function hasMoreFiles(invoice: Invoice, listsFiles: boolean): boolean {
  return (listsFiles ? optionsOf(invoice) : kinds.filter(({ name }) => hasFile(invoice, name))).length > 1;
}

const drawn = ['pdf', 'xml', 'kude'];

function iconOf(kind: string | null | undefined): string {
  return `assets/imgs/${drawn.includes(kind ?? '') ? kind : 'cafe'}.svg`;
}

import { Injectable, inject } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { address } from '@core/api/address';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { FilesService } from '@core/browser/files.service';
import type { BackendValue } from '@core/records/backend';
import { SETTINGS } from '@core/settings';
import { ReadingService } from '@core/ui/reading.service';
import { PermissionRefused } from '@platform/pickers';
import { NO_INFORMATION } from '@shared/error-card/api-error-card-data';
import { BillReportsService, type FileEvent } from './bill-reports.service';

/** Messages about files and the history of bills. They are written here, because they have no translation keys. */
export const NO_HISTORY = 'En este momento no podemos obtener tu historial de facturas, intente de nuevo más tarde.';
const SAVED = 'La factura ha sido descargada con éxito';
const NOT_ALLOWED =
  'Para guardar la factura permite el acceso a los archivos desde la configuración de tu dispositivo.';

export interface BillFile {
  /** Type of the bill's file, as the back end writes it: "pdf", "xml" or "KUDE". */
  type: string;
  /**
   * Address from which the app downloads the file. It may contain the placeholders `{invoiceId}` and `{pathExtension}`.
   */
  url?: string | null;
  pathExtension?: string | null;
  /** True if the app should save the bill's file instead of opening it. */
  isOnlySaved?: boolean;
}

type WithId = { invoiceId?: BackendValue | null } | null | undefined;

/** Message for the customer about a file that was saved or could not be opened. */
export interface FileNotice {
  type: 'success' | 'error';
  message: string;
}

@Injectable({ providedIn: 'root' })
export class BillFilesService {
  private readonly accounts = inject(AccountsService);
  private readonly api = inject(KeldaApiService);
  private readonly files = inject(FilesService);
  private readonly reading = inject(ReadingService);
  private readonly reports = inject(BillReportsService);
  private readonly settings = inject(SETTINGS);

  /**
   * Opens or saves a file. Returns the message to show. Undefined if none is needed, because the customer sees the
   * file.
   */
  async openFile(file: BillFile, invoice: WithId, report: (event: FileEvent) => void): Promise<FileNotice | undefined> {
    const path = pathOf(file, invoice);
    if (!path) return failed(NO_INFORMATION);
    report('Download Clicked');
    return this.reading.during(async () => {
      let bytes: Blob | undefined;
      try {
        bytes = await this.download(`${this.settings.unaraServerUrl}${path}?_format=json`, file);
      } catch (failure) {
        return this.fileDownloadError(failure as { error?: unknown }, invoice);
      }
      if (!bytes) return undefined;
      try {
        const type = isXml(file) ? 'text/xml' : 'application/pdf';
        const name = this.nameOf(file, invoice);
        const end = await this.files.handleFileDownloadSuccess(new Blob([bytes], { type }), name, file.isOnlySaved);
        report('Download Succeeded');
        return end === 'saved' ? { type: 'success', message: SAVED } : undefined;
      } catch (failure) {
        return failed(failure instanceof PermissionRefused ? NOT_ALLOWED : NO_HISTORY);
      }
    });
  }

  /**
   * Returns the numbers of the account and the invoice, joined by a hyphen. Files have this text as their name, and
   * analytics events use it to identify the invoice.
   */
  getPeriod(invoice: WithId): string {
    const id = invoice?.invoiceId?.value;
    return [this.accounts.selectedAccountNumber(), ...(id ? [id] : [])].join('-');
  }

  private async download(url: string, file: BillFile): Promise<Blob | undefined> {
    const bytes = await this.api.downloadFile(url);
    // Check the content, because the back end may send a refusal with the status 200 and the content type of a file.
    if (bytes && !(await isFile(bytes, file))) throw { error: bytes };
    return bytes;
  }

  /**
   * Returns the name for a file. A file that the app saves without opening it gets a unique name, because it is stored
   * among the files of the user.
   */
  private nameOf(file: BillFile, invoice: WithId): string {
    const { type, isOnlySaved } = file;
    const label = type.toLowerCase() === 'kude' ? 'ACUSE' : type.toUpperCase();
    const saved = [invoice?.invoiceId?.value, label, Date.now()].filter(Boolean).join('_');
    // Save invoices of the file type "KUDE" with the extension "pdf": they are PDF files, and devices can't open files
    // with the extension "kude".
    const extension = /^(pdf|xml)$/i.test(type) ? type : 'pdf';
    return `${isOnlySaved ? saved : this.getPeriod(invoice)}.${extension}`.replace(/[\\/:*?"<>|]/g, '-');
  }

  private async fileDownloadError(failure: { error?: unknown }, invoice: WithId): Promise<FileNotice> {
    const reason = await this.files.getErrorResponseBlob(failure);
    if (reason) this.reports.downloadFailed(reason, invoice);
    const message = (reason as { message?: unknown } | undefined)?.message;
    return failed(typeof message === 'string' && message ? message : NO_INFORMATION);
  }
}

const isXml = ({ type }: BillFile): boolean => type.toLowerCase() === 'xml';

/** Checks the beginning of a file. Like PDF readers, accepts the mark "%PDF" anywhere in the first 1024 bytes. */
async function isFile(bytes: Blob, file: BillFile): Promise<boolean> {
  const start = await bytes.slice(0, 1024).text();
  return isXml(file) ? /^\s*<(?!html|!doctype html)/i.test(start) : start.includes('%PDF');
}

const failed = (message: string): FileNotice => ({ type: 'error', message });

/** Fills in the placeholders of the address. Returns undefined if the address or one of the values is missing. */
function pathOf({ url, pathExtension }: BillFile, invoice: WithId): string | undefined {
  const values: Record<string, unknown> = { invoiceId: invoice?.invoiceId?.value, pathExtension };
  try {
    return url?.replace(/\{(\w+)\}/g, (_, name: string) => {
      if (!values[name]) throw new Error(`The invoice has no "${name}"`);
      return address`${String(values[name])}`;
    });
  } catch {
    return undefined;
  }
}

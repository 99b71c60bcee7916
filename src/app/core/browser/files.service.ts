import { Injectable, inject } from '@angular/core';
import { FileStore } from '@platform/file-store';
import { PhotoAlbum } from '@platform/photo-album';
import { AccountsService } from '../accounts/accounts.service';
import { DataEventsService } from '../events/data-events.service';
import type { BackendResponse, BackendValue } from '../records/backend';
import { SETTINGS } from '../settings';
import { LayoutService } from '../ui/layout.service';

/** The action of an invoice that gives the address of each kind of file. */
const actionOfKind = { pdf: 'downloadUrl', kude: 'secondaryAction', xml: 'tertiaryAction' } as const;
export type InvoiceFileKind = keyof typeof actionOfKind;

/** The pages that save files; each hears of the outcome under its own data event. */
const alertKeys = {
  'invoice-history': 'FILE_SAVE_ALERT_INVOICE',
  'account-statement': 'FILE_SAVE_ALERT_ACCOUNT',
} as const;
export type FilePage = keyof typeof alertKeys;

/** Milliseconds that the platform has to read a file before its address is released. */
const RELEASE_DELAY = 30_000;

/** Shows and saves invoices. The overlay is the caller's: `loading.during` around the download. */
@Injectable({ providedIn: 'root' })
export class FilesService {
  private readonly settings = inject(SETTINGS);
  private readonly layout = inject(LayoutService);
  private readonly album = inject(PhotoAlbum);
  private readonly fileStore = inject(FileStore);
  private readonly dataEvents = inject(DataEventsService);
  private readonly accounts = inject(AccountsService);

  /** The page fills in the placeholders that the address may hold. Empty when the invoice has no such file. */
  getFileDownloadLink(kind: InvoiceFileKind, invoice: BackendResponse): string {
    const url = invoice.config?.actions?.[actionOfKind[kind]]?.url;
    return url ? `${this.settings.unaraServerUrl}${url}?_format=json` : '';
  }

  /** With a page to report to the file is saved, else it is shown. iOS shows every file. */
  async handleFileDownloadSuccess(
    kind: string,
    bytes: BlobPart,
    contentType: string,
    saveAs?: { page: FilePage; name: string },
  ): Promise<void> {
    const file = new Blob([bytes], { type: kind.toLowerCase() === 'xml' ? 'text/xml' : contentType });
    if (!saveAs || this.layout.isIOS()) this.show(file);
    else if (this.layout.isPlatformBrowser()) {
      download(file, saveAs.name);
      this.setFileSaveAlert('success', saveAs.page);
    } else {
      await this.saveOnDevice(file, saveAs.name, saveAs.page);
    }
  }

  /** Into the photo album, or a browser's downloads. Rejects with `PermissionRefused` when the user doesn't allow it. */
  async saveImage(image: File): Promise<void> {
    if (this.layout.isPlatformBrowser()) download(image, image.name);
    else await this.album.save(image.name, image);
  }

  /** What the back end said of a failed download: it comes as bytes, like the file would have. */
  async getErrorResponseBlob(failure: { error?: unknown; body?: unknown }): Promise<unknown> {
    const body = failure.error ?? failure.body;
    if (!(body instanceof Blob)) return body ?? undefined;
    try {
      return JSON.parse(await body.text());
    } catch {
      return undefined;
    }
  }

  /** The account and the invoice: names the file, and the invoice in analytics. */
  getPeriod(invoice?: { invoiceId?: BackendValue | null } | null): string {
    const id = invoice?.invoiceId?.value;
    return [this.accounts.selectedAccountNumber(), ...(id ? [id] : [])].join('-');
  }

  private show(file: Blob): void {
    if (this.layout.isAndroid()) return download(file);
    const url = releasedLater(file);
    if (this.layout.isIOS()) {
      location.assign(url);
      return;
    }
    const page = window.open('', '_blank');
    // The file is handed over all the same when the browser blocks new windows.
    if (!page) return download(file);
    page.opener = null;
    page.location.href = url;
  }

  private async saveOnDevice(file: Blob, name: string, page: FilePage): Promise<void> {
    try {
      await this.fileStore.saveDownload(name, file);
      this.setFileSaveAlert('success', page);
    } catch {
      this.setFileSaveAlert('error', page);
    }
  }

  private setFileSaveAlert(alertType: 'success' | 'error', page: FilePage): void {
    this.dataEvents.setDataEvent(alertKeys[page], { alertType });
  }
}

function releasedLater(file: Blob): string {
  const url = URL.createObjectURL(file);
  setTimeout(() => URL.revokeObjectURL(url), RELEASE_DELAY);
  return url;
}

function download(file: Blob, name = 'download'): void {
  const link = document.createElement('a');
  link.href = releasedLater(file);
  link.download = name;
  link.target = '_blank';
  link.click();
}

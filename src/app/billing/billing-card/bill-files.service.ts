/*
 * Downloads the current bill as PDF or XML and passes it to the customer's device.
 * `onClickOpenFile` takes the address from the bill's actions and downloads the file while the
 * loading indicator runs, then `hand` chooses the way for the platform. Failures on that path end
 * in `pdfDownloadError`, which reports them and shows an alert.
 */
import { Injectable, inject } from '@angular/core';
import { KeldaApiService, answerOf } from '@core/api/kelda-api.service';
import { FilesService } from '@core/browser/files.service';
import { EventEmitService } from '@core/events/event-emit.service';
import type { CurrentBill } from '@core/records/billing';
import { SETTINGS } from '@core/settings';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { FileStore } from '@platform/file-store';
import { BillReportsService } from './bill-reports.service';

/** Texts that stand in no table. */
export const NO_INFORMATION =
  'En este momento no podemos obtener la información solicitada, por favor, intente de nuevo más tarde.';

/**
 * Names the action of the bill that holds the address of each kind. BillFile derives from these
 * keys, so a new kind needs only an entry here.
 */
const actionOfFile = { PDF: 'downloadUrl', XML: 'secondaryAction' } as const;
export type BillFile = keyof typeof actionOfFile;

/** Opens the files of the current bill. */
@Injectable({ providedIn: 'root' })
export class BillFilesService {
  private readonly api = inject(KeldaApiService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly files = inject(FilesService);
  private readonly fileStore = inject(FileStore);
  private readonly layout = inject(LayoutService);
  private readonly loading = inject(LoadingService);
  private readonly reports = inject(BillReportsService);
  private readonly settings = inject(SETTINGS);

  async onClickOpenFile(kind: BillFile, bill: CurrentBill): Promise<void> {
    // Each level may be missing. Without an address the customer sees an alert, and neither a
    // request nor an event is sent.
    const url = bill.config?.actions?.[actionOfFile[kind]]?.url;
    if (!url) return this.eventEmit.showAlert(NO_INFORMATION, 'error');
    // Removes the alert of an earlier attempt, which would otherwise stay visible during the new
    // download.
    this.eventEmit.hideAlert();
    this.reports.bill('Download Clicked', bill);
    await this.loading.during('billing-card-1', async () => {
      try {
        const address = `${this.settings.unaraServerUrl}${url}?_format=json`;
        const file = await answerOf(this.api.downloadFile(address));
        if (!file) return;
        // Awaited inside the `try`, so that a file that can't be saved is also reported as a
        // failure, and success is reported only after the handover.
        await this.hand(kind, file, bill);
        this.reports.bill('Download Succeeded', bill);
      } catch (failure) {
        await this.pdfDownloadError(failure as { error?: unknown }, bill);
      }
    });
  }

  /** The web view of Android devices neither shows files nor downloads them by itself. */
  private async hand(kind: BillFile, file: Blob, bill: CurrentBill): Promise<void> {
    if (this.layout.getPlatform() !== 'android') {
      return this.files.handleFileDownloadSuccess(kind, file, 'application/pdf');
    }
    // The alert below must wait for this promise, because it tells the customer that the file has
    // been saved.
    await this.fileStore.saveDownload(`${this.files.getPeriod(bill.data)}.${kind.toLowerCase()}`, file);
    this.eventEmit.showAlert('La factura ha sido descargada con éxito', 'success');
  }

  private async pdfDownloadError(failure: { error?: unknown }, bill: CurrentBill): Promise<void> {
    const reason = await this.files.getErrorResponseBlob(failure);
    // Analytics hear of the failure only if a reason could be read, but the customer gets an alert
    // either way. The back end's `message` is shown if it is a text that isn't empty.
    if (reason) this.reports.downloadFailed(reason, bill);
    const message = (reason as { message?: unknown } | undefined)?.message;
    this.eventEmit.showAlert(typeof message === 'string' && message ? message : NO_INFORMATION, 'error');
  }
}

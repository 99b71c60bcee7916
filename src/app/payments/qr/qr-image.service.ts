import { Injectable, inject } from '@angular/core';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { FilesService } from '@core/browser/files.service';
import { LinkSharing } from '@platform/link-sharing';

const extensions: Record<string, string> = {
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/gif': 'gif',
  'image/svg+xml': 'svg',
  'image/webp': 'webp',
};

/** Saves or shares the picture of a QR code as a file. */
@Injectable({ providedIn: 'root' })
export class QrImageService {
  private readonly api = inject(KeldaApiService);
  private readonly files = inject(FilesService);
  private readonly sharing = inject(LinkSharing);

  /**
   * Saves the picture on the device, and returns a text that tells the customer where. Rejects with `PermissionRefused`
   * if the app may not write to the photo album.
   */
  async save(url: string): Promise<string> {
    const place = await this.files.saveImage(await this.fetch(url));
    return place === 'album' ? 'QR_PAYMENTS.QR_DOWNLOAD_SUCCESS_TEXT' : 'Tu código quedó guardado en tus descargas';
  }

  async share(url: string): Promise<void> {
    await this.sharing.shareFile(await this.fetch(url));
  }

  private async fetch(url: string): Promise<File> {
    const image = await this.api.downloadFile(url);
    if (!image?.type.startsWith('image/')) throw new Error('The address holds no image');
    return new File([image], fileName(url, image.type), { type: image.type });
  }
}

/**
 * Returns the file name under which a QR code is saved. It comes from the picture's address. A data URL contains no
 * name, so its picture is called "qr".
 */
export function fileName(url: string, type: string): string {
  const name = url.startsWith('data:') ? '' : (/([^/?#]*)(?:[?#].*)?$/.exec(url)?.[1] ?? '');
  const extension = extensions[type] ?? 'png';
  return name.includes('.') ? name : `${name || 'qr'}.${extension}`;
}

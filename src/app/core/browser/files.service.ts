import { Injectable, inject } from '@angular/core';
import { openEmptyWindow } from '@platform/empty-window';
import { FileStore } from '@platform/file-store';
import { PhotoAlbum } from '@platform/photo-album';
import { LayoutService } from '../ui/layout.service';

/**
 * Milliseconds after which the temporary address (object URL) of a file is released. By then, the browser must have
 * read the file.
 */
const RELEASE_DELAY = 30_000;

/** Shows and saves files, in the way that suits each platform. */
@Injectable({ providedIn: 'root' })
export class FilesService {
  private readonly layout = inject(LayoutService);
  private readonly album = inject(PhotoAlbum);
  private readonly fileStore = inject(FileStore);

  /**
   * Shows a downloaded file, or saves it. Rejects if neither works. iOS devices show every file, even with
   * `isOnlySaved`.
   */
  async handleFileDownloadSuccess(file: Blob, name: string, isOnlySaved = false): Promise<'shown' | 'saved'> {
    const isSaved = isOnlySaved && !this.layout.isIOS();
    if (!this.layout.isPlatformBrowser()) return this.handToDevice(file, name, isSaved);
    // Browsers show a file as a page of the app's origin. Only PDF files are safe: others could contain scripts, which
    // would have access to the session.
    if (!isSaved && file.type === 'application/pdf') {
      this.show(file);
      return 'shown';
    }
    download(file, name);
    return 'saved';
  }

  /**
   * Saves an image in the photo album of a device or in the browser's downloads, and tells where. Rejects with
   * `PermissionRefused` if the user doesn't allow that.
   */
  async saveImage(image: File): Promise<'album' | 'downloads'> {
    if (this.layout.isPlatformBrowser()) {
      download(image, image.name);
      return 'downloads';
    }
    await this.album.save(image.name, image);
    return 'album';
  }

  /**
   * Reads the back end's error message after a failed download. The message arrives as a `Blob`, because the request
   * expects a file.
   */
  async getErrorResponseBlob(failure: { error?: unknown; body?: unknown }): Promise<unknown> {
    const body = failure.error ?? failure.body;
    if (!(body instanceof Blob)) return body ?? undefined;
    try {
      return JSON.parse(await body.text());
    } catch {
      return undefined;
    }
  }

  private async handToDevice(file: Blob, name: string, isSaved: boolean): Promise<'shown' | 'saved'> {
    if (!isSaved) {
      try {
        await this.fileStore.open(name, file);
        return 'shown';
      } catch (failure) {
        if (this.layout.isIOS()) throw failure;
        // Save the file for later if the device has no app that can show it.
      }
    }
    await this.fileStore.saveDownload(name, file);
    return 'saved';
  }

  private show(file: Blob): void {
    if (this.layout.isAndroid()) return download(file);
    const url = releasedLater(file);
    if (this.layout.isIOS()) {
      location.assign(url);
      return;
    }
    const page = openEmptyWindow();
    // If the browser blocks new windows, download the file instead.
    if (!page) return download(file);
    page.location.href = url;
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

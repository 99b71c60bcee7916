import { Injectable, inject } from '@angular/core';
import { FileStore } from '@platform/file-store';
import { PhotoAlbum } from '@platform/photo-album';
import { LayoutService } from '../ui/layout.service';

/** Milliseconds that the platform has to read a file before its address is released. */
const RELEASE_DELAY = 30_000;

/** Shows and saves files in the way of each platform. */
@Injectable({ providedIn: 'root' })
export class FilesService {
  private readonly layout = inject(LayoutService);
  private readonly album = inject(PhotoAlbum);
  private readonly fileStore = inject(FileStore);

  /** Fails when the file could be neither shown nor saved. iOS apps show every file. */
  async handleFileDownloadSuccess(file: Blob, name: string, isOnlySaved = false): Promise<'shown' | 'saved'> {
    const isSaved = isOnlySaved && !this.layout.isIOS();
    if (!this.layout.isPlatformBrowser()) return this.handToDevice(file, name, isSaved);
    // Browsers show a file as a page of the app. One of another kind could bring scripts, which would find the session.
    if (!isSaved && file.type === 'application/pdf') {
      this.show(file);
      return 'shown';
    }
    download(file, name);
    return 'saved';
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

  private async handToDevice(file: Blob, name: string, isSaved: boolean): Promise<'shown' | 'saved'> {
    if (!isSaved) {
      try {
        await this.fileStore.open(name, file);
        return 'shown';
      } catch (failure) {
        if (this.layout.isIOS()) throw failure;
        // Without an app for it the file is kept until there is one.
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
    const page = window.open('', '_blank');
    // The file is handed over all the same when the browser blocks new windows.
    if (!page) return download(file);
    page.opener = null;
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

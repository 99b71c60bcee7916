import { registerPlugin } from '@capacitor/core';
import { Directory, Filesystem } from '@capacitor/filesystem';
import { FileStore } from '../file-store';
import { PhotoAlbum } from '../photo-album';
import { PermissionRefused } from '../pickers';

/** The part that the app needs of `@capacitor/file-viewer`. */
const fileViewer = registerPlugin<{ openDocumentFromLocalPath(file: { path: string }): Promise<void> }>('FileViewer');

export const fileStore: FileStore = {
  async saveDownload(name, contents) {
    const data = await base64(contents);
    await Filesystem.writeFile({
      path: `Download/${name}`,
      directory: Directory.ExternalStorage,
      data,
      recursive: true,
    });
  },
  async open(name, contents) {
    const data = await base64(contents);
    const { uri } = await Filesystem.writeFile({ path: name, directory: Directory.Cache, data });
    await fileViewer.openDocumentFromLocalPath({ path: uri });
  },
};

export const photoAlbum: PhotoAlbum = {
  async save(name, image) {
    const { publicStorage } = await Filesystem.requestPermissions();
    if (publicStorage === 'denied') throw new PermissionRefused();
    await Filesystem.writeFile({
      path: `Pictures/kelda/${name}`,
      directory: Directory.ExternalStorage,
      data: await base64(image),
      recursive: true,
    });
  },
};

function base64(contents: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).split(',', 2)[1]);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(contents);
  });
}

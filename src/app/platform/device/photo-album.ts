import { Capacitor } from '@capacitor/core';
import { Media } from '@capacitor-community/media';
import { PhotoAlbum } from '../photo-album';
import { PermissionRefused } from '../pickers';
import { codeOf, inTime } from './answers';
import { base64 } from './files';

export const photoAlbum: PhotoAlbum = {
  async save(name, image) {
    await inTime(add(name, image)).catch((failure) => {
      throw codeOf(failure) === 'accessDenied' ? new PermissionRefused() : failure;
    });
  },
};

async function add(name: string, image: Blob): Promise<void> {
  const path = `data:${image.type};base64,${await base64(image)}`;
  const albumIdentifier = Capacitor.getPlatform() === 'android' ? await ownAlbum() : undefined;
  await Media.savePhoto({ path, albumIdentifier, fileName: name.replace(/\.[^.]*$/, '') });
}

/** Android wants an album to be named, and made before. */
async function ownAlbum(): Promise<string> {
  const { path } = await Media.getAlbumsPath();
  // Refused from the second time on: it is there.
  await Media.createAlbum({ name: 'kelda' }).catch(() => undefined);
  return `${path}/kelda`;
}

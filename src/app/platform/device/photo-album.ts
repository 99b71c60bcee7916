import { Capacitor } from '@capacitor/core';
import { Media } from '@capacitor-community/media';
import { PhotoAlbum } from '../photo-album';
import { PermissionRefused } from '../pickers';
import { base64 } from './files';

export const photoAlbum: PhotoAlbum = {
  async save(name, image) {
    const path = `data:${image.type};base64,${await base64(image)}`;
    try {
      const albumIdentifier = Capacitor.getPlatform() === 'android' ? await ownAlbum() : undefined;
      await Media.savePhoto({ path, albumIdentifier, fileName: name.replace(/\.[^.]*$/, '') });
    } catch (failure) {
      throw (failure as { code?: string }).code === 'accessDenied' ? new PermissionRefused() : failure;
    }
  },
};

/** Android wants an album to be named, and made before. */
async function ownAlbum(): Promise<string> {
  const { path } = await Media.getAlbumsPath();
  // Refused from the second time on: it is there.
  await Media.createAlbum({ name: 'kelda' }).catch(() => undefined);
  return `${path}/kelda`;
}

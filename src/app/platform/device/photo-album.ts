import { Capacitor } from '@capacitor/core';
import { Media } from '@capacitor-community/media';
import { PhotoAlbum } from '../photo-album';
import { PermissionRefused } from '../pickers';
import { answerOrFail, codeOf } from './answers';
import { base64 } from './files';

export const photoAlbum: PhotoAlbum = {
  async save(name, image) {
    await answerOrFail(add(name, image)).catch((failure) => {
      throw codeOf(failure) === 'accessDenied' ? new PermissionRefused() : failure;
    });
  },
};

async function add(name: string, image: Blob): Promise<void> {
  const path = `data:${image.type};base64,${await base64(image)}`;
  const albumIdentifier = Capacitor.getPlatform() === 'android' ? await ownAlbum() : undefined;
  await Media.savePhoto({ path, albumIdentifier, fileName: name.replace(/\.[^.]*$/, '') });
}

/**
 * Returns the path of the app's own album. Android saves photos only to an album that exists, so it is created first.
 */
async function ownAlbum(): Promise<string> {
  const { path } = await Media.getAlbumsPath();
  // Ignore the failure if the album already exists.
  await Media.createAlbum({ name: 'kelda' }).catch(() => undefined);
  return `${path}/kelda`;
}

import { Directory, Filesystem } from '@capacitor/filesystem';
import { Share, type ShareOptions } from '@capacitor/share';
import { LinkSharing } from '../link-sharing';
import { base64 } from './files';

export const linkSharing: LinkSharing = {
  share: (url) => openSheet({ url }),
  async shareFile(file) {
    const data = await base64(file);
    const { uri } = await Filesystem.writeFile({ path: file.name, directory: Directory.Cache, data });
    await openSheet({ files: [uri] });
  },
};

/** The sheet tells when it was left as if it had failed. The user may share it after all, or not. */
async function openSheet(options: ShareOptions): Promise<void> {
  await Share.share(options).catch((failure: Error) => {
    if (!/cancell?ed/i.test(failure.message)) throw failure;
  });
}

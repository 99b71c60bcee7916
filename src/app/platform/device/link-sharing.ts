import { Directory } from '@capacitor/filesystem';
import { Share, type ShareOptions } from '@capacitor/share';
import { LinkSharing } from '../link-sharing';
import { answerOrUndefined } from './answers';
import { write } from './files';

export const linkSharing: LinkSharing = {
  share: async (link) => openSheet({ url: await link }),
  shareFile: async (file) => openSheet({ files: [await write(Directory.Cache, file.name, file)] }),
};

/**
 * Opens the share sheet. The plugin also rejects if the user closes the sheet, or if one is already open: neither is a
 * failure.
 */
async function openSheet(options: ShareOptions): Promise<void> {
  await answerOrUndefined(Share.share({ dialogTitle: 'Compartir', ...options })).catch((failure: Error) => {
    if (!/cancell?ed|in progress/i.test(failure.message)) throw failure;
  });
}

import { Directory, Filesystem } from '@capacitor/filesystem';
import { FileViewer } from '@capacitor/file-viewer';
import { FileStore } from '../file-store';
import { PermissionRefused } from '../pickers';
import { answerOrFail, answerOrUndefined, codeOf } from './answers';

const REFUSED = 'OS-PLUG-FILE-0007';

export const fileStore: FileStore = {
  /**
   * Saves a file into Documents, the only public folder that an app may still write to. Up to Android 10 the user is
   * asked for permission.
   */
  async saveDownload(name, contents) {
    await write(Directory.Documents, name, contents).catch((failure) => {
      throw codeOf(failure) === REFUSED ? new PermissionRefused() : failure;
    });
  },
  async open(name, contents) {
    await answerOrUndefined(
      FileViewer.openDocumentFromLocalPath({ path: await write(Directory.Cache, name, contents) }),
    );
  },
  /**
   * Deletes all files directly in the cache folder. They are copies that this or an earlier version of the app made to
   * open or share them; the system keeps its own cache in subfolders.
   */
  async forgetOpened() {
    const directory = Directory.Cache;
    const { files } = await answerOrFail(Filesystem.readdir({ path: '', directory }));
    const copies = files.filter(({ type }) => type === 'file');
    await answerOrFail(Promise.allSettled(copies.map(({ name }) => Filesystem.deleteFile({ path: name, directory }))));
  },
};

/** Writes a file and resolves with the address by which other plugins find it. */
export async function write(directory: Directory, name: string, contents: Blob): Promise<string> {
  const data = await base64(contents);
  return (await answerOrFail(Filesystem.writeFile({ path: name, directory, data }))).uri;
}

export function base64(contents: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).split(',', 2)[1]);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(contents);
  });
}

import { Directory, Filesystem } from '@capacitor/filesystem';
import { FileViewer } from '@capacitor/file-viewer';
import { FileStore } from '../file-store';
import { PermissionRefused } from '../pickers';
import { codeOf, inTime, soon } from './answers';

const REFUSED = 'OS-PLUG-FILE-0007';

export const fileStore: FileStore = {
  /** The one public folder that an app may still write to. Up to Android 10 the user is asked. */
  async saveDownload(name, contents) {
    await write(Directory.Documents, name, contents).catch((failure) => {
      throw codeOf(failure) === REFUSED ? new PermissionRefused() : failure;
    });
  },
  async open(name, contents) {
    await soon(FileViewer.openDocumentFromLocalPath({ path: await write(Directory.Cache, name, contents) }));
  },
  /** All files there are such copies, also those of earlier versions; what the system keeps there has folders. */
  async forgetOpened() {
    const directory = Directory.Cache;
    const { files } = await inTime(Filesystem.readdir({ path: '', directory }));
    const copies = files.filter(({ type }) => type === 'file');
    await inTime(Promise.allSettled(copies.map(({ name }) => Filesystem.deleteFile({ path: name, directory }))));
  },
};

/** Gives the address that other plugins know the file by. */
export async function write(directory: Directory, name: string, contents: Blob): Promise<string> {
  const data = await base64(contents);
  return (await inTime(Filesystem.writeFile({ path: name, directory, data }))).uri;
}

export function base64(contents: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).split(',', 2)[1]);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(contents);
  });
}

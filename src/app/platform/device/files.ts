import { Directory, Filesystem } from '@capacitor/filesystem';
import { FileViewer } from '@capacitor/file-viewer';
import { FileStore } from '../file-store';

export const fileStore: FileStore = {
  /** The one public folder that an app may still write to. */
  async saveDownload(name, contents) {
    const data = await base64(contents);
    await Filesystem.writeFile({ path: name, directory: Directory.Documents, data });
  },
  async open(name, contents) {
    const data = await base64(contents);
    const { uri } = await Filesystem.writeFile({ path: name, directory: Directory.Cache, data });
    await FileViewer.openDocumentFromLocalPath({ path: uri });
  },
};

export function base64(contents: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).split(',', 2)[1]);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(contents);
  });
}

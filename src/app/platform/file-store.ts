/** Files outside the app. */
export abstract class FileStore {
  /** Into the public download folder. Replaces a file of the same name. */
  abstract saveDownload(name: string, contents: Blob): Promise<void>;
  /** In the device's viewer for such files. Fails when it has none. */
  abstract open(name: string, contents: Blob): Promise<void>;
  /** Takes away what was opened or shared: the device has kept copies for the apps that show it. */
  abstract forgetOpened(): Promise<void>;
}

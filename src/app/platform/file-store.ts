/** Saves and opens files outside the app's own storage. */
export abstract class FileStore {
  /** Saves a file in a public folder of the device. Replaces a file of the same name. */
  abstract saveDownload(name: string, contents: Blob): Promise<void>;
  /** Opens a file in the device's viewer for its type. Rejects if the device has none. */
  abstract open(name: string, contents: Blob): Promise<void>;
  /** Deletes the copies of opened and shared files that the device keeps for other apps. */
  abstract forgetOpened(): Promise<void>;
}

/** The public download folder of the device. */
export abstract class FileStore {
  /** Replaces a file of the same name. */
  abstract saveDownload(name: string, contents: Blob): Promise<void>;
}

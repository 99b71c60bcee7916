/** Shares a link with other apps. */
export abstract class LinkSharing {
  /** Copies the link to the clipboard, or opens the system's share sheet. Resolves once that is done. */
  abstract share(url: string): Promise<void>;
  /** Shares a file through the system's share sheet. A file can't be put in the clipboard. */
  abstract shareFile(file: File): Promise<void>;
}

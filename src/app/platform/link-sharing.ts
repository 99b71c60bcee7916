/** Shares a link with other apps. */
export abstract class LinkSharing {
  /** Resolves once the user can go on with the link: it is in the clipboard, or the system's share sheet opens. */
  abstract share(url: string): Promise<void>;
  /** Shares a file through the system's share sheet. A file can't be put in the clipboard. */
  abstract shareFile(file: File): Promise<void>;
}

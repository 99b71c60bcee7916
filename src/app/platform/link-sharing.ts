/** Shares a link with other apps. */
export abstract class LinkSharing {
  /**
   * Copies a link to the clipboard, or opens the system's share sheet. Resolves once that is done. Call it directly when
   * the user taps, even if the link has yet to arrive, because Safari doesn't let an app copy anything later.
   */
  abstract share(link: Promise<string>): Promise<void>;
  /** Shares a file through the system's share sheet. A file can't be put in the clipboard. */
  abstract shareFile(file: File): Promise<void>;
}

/** Permission to track users across the apps of other companies, for which iOS requires a question. */
export abstract class TrackingPermission {
  /** Asks the user, unless they have been asked before. */
  abstract request(): Promise<void>;
}

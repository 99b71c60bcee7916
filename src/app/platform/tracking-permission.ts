/** Permission to track users across the apps of other companies. iOS requires that the app asks for it. */
export abstract class TrackingPermission {
  /** Asks the user for the permission, unless they have been asked before. */
  abstract request(): Promise<void>;
}

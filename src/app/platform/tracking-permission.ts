/** Whether other companies may follow the user: iOS wants them to be asked. */
export abstract class TrackingPermission {
  /** Asks who hasn't been asked yet. */
  abstract request(): Promise<void>;
}

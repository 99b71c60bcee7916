/** Asks for a rating in the app's store. */
export abstract class StoreReview {
  /** Whether the system has a dialog for ratings. */
  abstract readonly available: boolean;
  /** Requests the system's dialog. The system decides whether to show it, and doesn't report that. */
  abstract request(): Promise<void>;
}

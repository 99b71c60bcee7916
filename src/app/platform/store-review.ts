/** Asks for a rating in the app's store. */
export abstract class StoreReview {
  /** Whether the system has a dialog for ratings. */
  abstract readonly available: boolean;
  /**
   * Asks the system to show its dialog for ratings. The system decides whether to show it, and doesn't report its
   * decision.
   */
  abstract request(): Promise<void>;
}

/** Asks for a rating in the app's store. */
export abstract class StoreReview {
  /** False where the system has no dialog of its own for it. */
  abstract readonly available: boolean;
  /** The system decides whether its dialog shows, and tells nobody. */
  abstract request(): Promise<void>;
}

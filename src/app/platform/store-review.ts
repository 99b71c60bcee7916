/** Asks for a rating in the app's store. */
export abstract class StoreReview {
  /** False if the system has no dialog for ratings. */
  abstract readonly available: boolean;
  /** Requests the system's dialog. The system decides whether to show it, and doesn't report that. */
  abstract request(): Promise<void>;
}

/** Milliseconds. */
const SOON = 2000;
/** Leaves time for a question to the user in between. */
const PATIENCE = 30_000;

const after = (time: number): Promise<undefined> => new Promise((end) => setTimeout(() => end(undefined), time));

/**
 * The answer, or nothing when it takes longer. What opens above the app refuses at once; else many a plugin answers only
 * when the user has left it, or never.
 */
export const soon = <T>(answer: Promise<T>): Promise<T | undefined> => Promise.race([answer, after(SOON)]);

/** Fails when the phone stays silent, so that whatever waits for it has an end. */
export const inTime = <T>(answer: Promise<T>): Promise<T> =>
  Promise.race([
    answer,
    after(PATIENCE).then(() => {
      throw new Error('The phone gave no answer');
    }),
  ]);

/** For what the app can do without. */
export function attempt(call: Promise<unknown>): void {
  call.catch((failure) => console.warn('The phone refused', failure));
}

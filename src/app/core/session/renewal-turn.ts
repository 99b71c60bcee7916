/**
 * Milliseconds that a browser tab waits for its turn. After that it takes the turn of the other tab, which is probably
 * frozen or gets no answer.
 */
const LONGEST_WAIT = 6000;
/** Milliseconds until a value that one browser tab has stored is visible in the others. */
const SETTLING = 250;

const free = (): void => undefined;

/**
 * Waits until this browser tab may renew the session, and returns the function that ends its turn. Tabs take turns
 * because they share the session, whose refresh token may work only once. Closing a tab ends its turn. Browsers without
 * locks don't wait.
 */
export async function renewalTurn(): Promise<() => void> {
  const locks = (navigator as Partial<Navigator>).locks;
  if (!locks) return free;
  return new Promise((begin) => {
    let hasBegun = false;
    const hold = () =>
      new Promise<void>((end) => {
        hasBegun = true;
        begin(() => setTimeout(end, SETTLING));
      });
    const waiting = new AbortController();
    setTimeout(() => waiting.abort(), LONGEST_WAIT);
    const name = 'kelda-session-renewal';
    locks
      .request(name, { signal: waiting.signal }, hold)
      // The request also fails if another browser tab has taken over the turn of this one. Only a tab that is still
      // waiting takes over the turn of another.
      .catch(() => (hasBegun ? undefined : locks.request(name, { steal: true }, hold)))
      .catch(() => begin(free));
  });
}

/**
 * Milliseconds that a browser tab waits while another tab renews the session. After that it renews the session itself,
 * because the other tab is probably frozen or gets no answer.
 */
const LONGEST_WAIT = 6000;
/** Milliseconds until a value that one browser tab has stored is visible in the others. */
const SETTLING = 250;

const free = (): void => undefined;

/**
 * Waits until this browser tab may renew the session, and returns the function that ends its turn. Tabs take turns
 * because they share the session, whose refresh token may work only once. Closing a tab ends its turn. Browsers without
 * the Web Locks API don't wait.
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
      // Only one browser tab at a time may renew the tokens. If this tab has waited too long for its turn, take the
      // lock away from the tab that has it. If another tab has taken the lock away from this one, do nothing.
      .catch(() => (hasBegun ? undefined : locks.request(name, { steal: true }, hold)))
      .catch(() => begin(free));
  });
}

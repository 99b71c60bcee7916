/** Whoever has had the turn for so long is frozen, or waits for an answer that won't come. */
const PATIENCE = 6000;
/** Browsers show other tabs what a tab has stored only after a moment. */
const SETTLING = 250;

const free = (): void => undefined;

/**
 * Tabs share the session, and its refresh token may count only once: they renew it in turn. Resolves when it is this
 * tab's, with what ends it. A closed tab's turn ends with the tab. Browsers without locks know no turns.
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
    setTimeout(() => waiting.abort(), PATIENCE);
    const name = 'kelda-session-renewal';
    locks
      .request(name, { signal: waiting.signal }, hold)
      // A turn that has begun and was then taken away ends here, too.
      .catch(() => (hasBegun ? undefined : locks.request(name, { steal: true }, hold)))
      .catch(() => begin(free));
  });
}

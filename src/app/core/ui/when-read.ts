import { isPageVisible } from './hide-page';
import { whenPageVisible } from './when-page-visible';

/** Milliseconds for which a message has to be in sight to count as read. */
const READING_TIME = 1500;
/** Milliseconds in which a tap still belongs to what the page showed before the message. */
const LATE_TAP = 500;

/**
 * Resolves with true once the user has read what the page shows now: it was in sight long enough, or the user has
 * answered it by a tap or a key. Resolves with false if the page is hidden before.
 */
export function hasTimeToRead(): Promise<boolean> {
  return new Promise((resolve) => {
    const end = new AbortController();
    const start = performance.now();
    const timer = setTimeout(() => finish(), READING_TIME);
    const finish = () => {
      clearTimeout(timer);
      end.abort();
      resolve(isPageVisible());
    };
    const listen = (event: string, isOver: () => boolean) =>
      document.addEventListener(event, () => isOver() && finish(), { signal: end.signal, capture: true });
    for (const answer of ['pointerdown', 'keydown']) listen(answer, () => performance.now() - start > LATE_TAP);
    listen('visibilitychange', () => !isPageVisible());
  });
}

/** Runs `work` once the user has read what the page shows now, even if they look at another page first. */
export function whenRead(work: () => void): void {
  whenPageVisible(() => void hasTimeToRead().then((isRead) => (isRead ? work() : whenRead(work))));
}

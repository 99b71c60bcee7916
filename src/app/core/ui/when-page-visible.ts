import { PAGE_SHOWN, isPageVisible } from './hide-page';

/** Runs `work` at once if the user can see the page, or else as soon as they see it again. */
export function whenPageVisible(work: () => void): void {
  if (isPageVisible()) return work();
  const waiting = new AbortController();
  const look = () => {
    if (!isPageVisible()) return;
    waiting.abort();
    work();
  };
  for (const event of ['visibilitychange', PAGE_SHOWN])
    document.addEventListener(event, look, { signal: waiting.signal });
}

import { PAGE_SHOWN, isPageSeen } from './hide-page';

/** Runs `work` at once if the user can see the page, or else as soon as they see it again. */
export function whenSeen(work: () => void): void {
  if (isPageSeen()) return work();
  const waiting = new AbortController();
  const look = () => {
    if (!isPageSeen()) return;
    waiting.abort();
    work();
  };
  for (const event of ['visibilitychange', PAGE_SHOWN])
    document.addEventListener(event, look, { signal: waiting.signal });
}

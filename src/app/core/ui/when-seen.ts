import { PAGE_SHOWN, isPageSeen } from './hide-page';

/** Does it at once, or, while nobody can see the page, when somebody looks at it again. */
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

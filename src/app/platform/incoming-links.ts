import type { Observable } from 'rxjs';

/** Links that start the app, or reach it while it runs, as whole addresses. On the web a link is the page's own address. */
export abstract class IncomingLinks {
  /** The one that started the app waits for the first listener, and comes once: not after a reload. */
  abstract readonly opened: Observable<string>;
}

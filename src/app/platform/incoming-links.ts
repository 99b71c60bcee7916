import type { Observable } from 'rxjs';

/** Links that start the app, or reach it while it runs, as whole addresses. On the web a link is the page's own address. */
export abstract class IncomingLinks {
  /**
   * Emits each link as it arrives. The link that started the app waits for the first listener and is emitted once, not
   * again after a reload.
   */
  abstract readonly opened: Observable<string>;
}

import { DestroyRef, Injectable, type Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { debounceTime, expand, filter, fromEvent, map, merge, of, skip, startWith, switchMap, timer } from 'rxjs';
import { NetworkInfo } from '@platform/device-info';
import { pageNameOf } from '../names/page-name';
import { SessionState } from '../state/session-state';
import { isPageVisible } from './hide-page';
import { canReachHost, connectionFailure } from './lazy-code';
import { ownPageName } from './own-page';
import { pageReturns, trackAge } from './when-page-visible';

/**
 * Milliseconds to wait after the device has reported that the connection is back, because the first requests often
 * fail.
 */
const SETTLING = 1000;
/**
 * Milliseconds before the app first tries again to load missing content. Each further pause is longer, up to
 * `LONGEST_PAUSE`.
 */
const FIRST_PAUSE = 4000;
const LONGEST_PAUSE = 60_000;

/**
 * Reason why a part of a page could not load its content: a lost connection, or an answer that contains nothing to
 * show.
 */
export type MissingReason = 'connection' | 'answer';

/** Part of a page that loads the content it shows. */
export interface PagePart {
  /**
   * Reason why the content is missing. If it is a lost connection, the page shows a message, and the content loads when
   * the connection is back.
   */
  readonly missingReason: Signal<MissingReason | undefined>;
  loaded(): void;
  failed(failure?: unknown): MissingReason;
  /** Loads all missing content of the page. Every part's retry button calls it. */
  loadMissing(): void;
}

interface RegisteredPart {
  /** Name of the page that contains this part. Undefined for data that all pages need, such as the tabs. */
  readonly pageName?: string;
  readonly missingReason: Signal<MissingReason | undefined>;
  load(isAsked: boolean): Promise<void>;
  /** Tells whether the content is old and may be loaded anew. */
  isOld?(): boolean;
}

/**
 * Keeps track of the parts of pages whose content is missing or old. It loads missing content again when the connection
 * is back, and when the customer asks for it, and old content when the customer returns to its page. Nothing loads
 * while the app is hidden, because that would use up the customer's data.
 */
@Injectable({ providedIn: 'root' })
export class PageParts {
  private readonly network = inject(NetworkInfo);
  private readonly router = inject(Router);
  private readonly parts = signal<readonly RegisteredPart[]>([]);
  /**
   * Function that last failed to open a page or dialog because of a lost connection. It runs again when the connection
   * is back.
   */
  private readonly opening = inject(SessionState).value<readonly RegisteredPart[]>([]);
  readonly isOpening = computed(() => this.opening().length > 0);
  private readonly all = computed(() => [...this.opening(), ...this.parts()]);
  private readonly unconnected = computed(() =>
    this.all().filter(({ missingReason }) => missingReason() === 'connection'),
  );
  /** True if any content is missing because of a lost connection. */
  readonly isWaitingForConnection = computed(() => this.unconnected().length > 0);

  constructor() {
    const isUseful = () => this.network.isOnline() && isPageVisible();
    const isBack = this.network.changes.pipe(debounceTime(SETTLING), filter(isUseful));
    // Browsers report being online even in a network without internet access, so only repeated requests show when
    // access is back.
    const tries = pageReturns.pipe(
      map(() => SETTLING),
      startWith(FIRST_PAUSE),
      switchMap((first) =>
        of(first).pipe(
          expand((pause) => timer(pause).pipe(map(() => Math.min(pause * 2, LONGEST_PAUSE)))),
          skip(1),
        ),
      ),
      filter(isUseful),
    );
    effect((onCleanup) => {
      if (!this.isWaitingForConnection()) return;
      const returns = merge(isBack.pipe(map(() => this.all())), tries.pipe(map(() => this.unconnected().slice(0, 1))));
      const waiting = returns.subscribe((parts) => this.load(parts));
      onCleanup(() => waiting.unsubscribe());
    });
    merge(pageReturns, fromEvent(document, 'ionViewWillEnter', { capture: true }))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.loadOldAnew());
  }

  /**
   * Tells whether the page lacks content because of a lost connection. The page shows one message for all its parts.
   */
  needsConnection(pageName: string): boolean {
    return this.unconnected().some((part) => !part.pageName || part.pageName === pageName);
  }

  loadMissing(pageName: string): void {
    const isOnPage = (part: RegisteredPart) => part.pageName === pageName;
    this.load(this.parts().filter(isOnPage), true);
  }

  /**
   * Loads all content that waits for a connection. Called after any request has been answered, because the answer shows
   * that the connection works.
   */
  loadAfterReconnection(): void {
    this.load(untracked(this.unconnected));
  }

  /**
   * Handles a failure to open something that isn't part of a page, such as another account. Returns true if the
   * connection was lost: pages then show a message, and `open` is called again when the connection is back. `open` must
   * check by itself whether the user still wants to open it.
   */
  openOnceConnected(failure: unknown, open: () => unknown): boolean {
    if (this.missingReasonAfter(failure) === 'answer') return false;
    const load = oneAtATime(async () => {
      await open();
      this.opening.update((opening) => opening.filter((other) => other !== part));
    });
    const part: RegisteredPart = { missingReason: signal('connection'), load };
    this.opening.set([part]);
    return true;
  }

  /**
   * Tells whether a tap failed because of a lost connection. If so, pages show a message until the connection is back.
   * The action isn't repeated, because it may be a payment.
   */
  reportLostConnection(failure: unknown): boolean {
    return this.openOnceConnected(failure, async () => {
      if (!(await canReachHost(this.network))) this.reportLostConnection(connectionFailure);
    });
  }

  add(part: RegisteredPart): () => void {
    this.parts.update((parts) => [...parts, part]);
    return () => this.parts.update((parts) => parts.filter((other) => other !== part));
  }

  missingReasonAfter(failure: unknown): MissingReason {
    const { status } = (failure ?? {}) as { status?: unknown };
    return status === 0 || !this.network.isOnline() ? 'connection' : 'answer';
  }

  /** Loads the old parts of the open page anew. Parts that wait for a connection load when it is back. */
  private loadOldAnew(): void {
    const pageName = pageNameOf(this.router.url);
    for (const part of this.parts())
      if (part.pageName === pageName && part.isOld?.() && part.missingReason() !== 'connection') void part.load(false);
  }

  private load(parts: readonly RegisteredPart[], isAsked = false): void {
    for (const part of parts) if (untracked(part.missingReason)) void part.load(isAsked);
  }
}

/**
 * Registers the calling component as a part of its page, so that its missing content is loaded again. `load` may run at
 * any time, so it must only read data. `isAsked` is true if the customer pressed a retry button. If `ages` is true,
 * `load` also runs when the customer returns to the page and the content is old.
 */
export function pagePart(load: (isAsked: boolean) => unknown, { ages = false } = {}): PagePart {
  const parts = inject(PageParts);
  const pageName = ownPageName();
  const missingReason = signal<MissingReason | undefined>(undefined);
  let isOld = trackAge();
  const part = { pageName, missingReason, load: oneAtATime(load), isOld: () => ages && isOld() };
  inject(DestroyRef).onDestroy(parts.add(part));

  const settle = (reason: MissingReason | undefined) => {
    isOld = trackAge();
    missingReason.set(reason);
    if (reason !== 'connection') parts.loadAfterReconnection();
  };
  return {
    missingReason,
    loaded: () => settle(undefined),
    failed: (failure) => {
      const reason = parts.missingReasonAfter(failure);
      settle(reason);
      return reason;
    },
    loadMissing: () => parts.loadMissing(pageName),
  };
}

function oneAtATime(load: (isAsked: boolean) => unknown): (isAsked: boolean) => Promise<void> {
  let isLoading = false;
  return async (isAsked) => {
    if (isLoading) return;
    isLoading = true;
    try {
      await load(isAsked);
    } finally {
      isLoading = false;
    }
  };
}

import { DestroyRef, Injectable, type Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { debounceTime, expand, filter, map, merge, of, skip, timer } from 'rxjs';
import { NetworkInfo } from '@platform/device-info';
import { SessionState } from '../state/session-state';
import { reachesHost, unconnected } from './app-code';
import { ownPageName } from './own-page';

/** Milliseconds until a connection that is said to be back carries requests. */
const SETTLING = 1000;
/** Milliseconds between two tries while nobody can say that it is back: longer each time. */
const FIRST_PAUSE = 4000;
const LONGEST_PAUSE = 60_000;

/** What a part of a page has been without since its last load: a connection, or an answer that it can show. */
export type Lack = 'connection' | 'answer';

/** A part of a page that shows what it loads. */
export interface PagePart {
  /** What is missing for want of a connection is still awaited: the page says why, and it comes by itself. */
  readonly lacks: Signal<Lack | undefined>;
  loaded(): void;
  failed(failure?: unknown): Lack;
  /** For the button of a part: one tap asks for all that the page lacks. */
  loadMissing(): void;
}

interface KnownPart {
  /** Nothing: what pages stand on, such as the tabs. */
  readonly pageName?: string;
  readonly lacks: Signal<Lack | undefined>;
  load(isAsked: boolean): Promise<void>;
}

/**
 * What the pages lack. It is loaded again when the connection is back, once and alone, and when the customer asks for it.
 */
@Injectable({ providedIn: 'root' })
export class PageParts {
  private readonly network = inject(NetworkInfo);
  private readonly parts = signal<readonly KnownPart[]>([]);
  /** What was to be opened last, if it comes with the connection. */
  private readonly opening = inject(SessionState).value<readonly KnownPart[]>([]);
  readonly isOpening = computed(() => this.opening().length > 0);
  private readonly all = computed(() => [...this.opening(), ...this.parts()]);
  private readonly unconnected = computed(() => this.all().filter(({ lacks }) => lacks() === 'connection'));
  /** For a connection. */
  readonly isWaiting = computed(() => this.unconnected().length > 0);

  constructor() {
    const isBack = this.network.changes.pipe(
      debounceTime(SETTLING),
      filter(() => this.network.isOnline()),
    );
    // Browsers call themselves online in any network, and then nobody says when this one works again.
    const tries = of(0).pipe(
      expand((count) => timer(Math.min(FIRST_PAUSE * 2 ** count, LONGEST_PAUSE)).pipe(map(() => count + 1))),
      skip(1),
      filter(() => this.network.isOnline()),
    );
    effect((onCleanup) => {
      if (!this.isWaiting()) return;
      const returns = merge(isBack.pipe(map(() => this.all())), tries.pipe(map(() => this.unconnected().slice(0, 1))));
      const waiting = returns.subscribe((parts) => this.load(parts));
      onCleanup(() => waiting.unsubscribe());
    });
  }

  /** The page says it once for all of them. */
  lackConnection(pageName: string): boolean {
    return this.unconnected().some((part) => !part.pageName || part.pageName === pageName);
  }

  loadMissing(pageName: string): void {
    const isOnPage = (part: KnownPart) => part.pageName === pageName;
    this.load(this.parts().filter(isOnPage), true);
  }

  /** One of them was answered: so will be the others. */
  connectionWorks(): void {
    this.load(untracked(this.unconnected));
  }

  /**
   * For what is no part of a page, such as the account that was to be opened. True when it failed for want of a
   * connection: then pages say so, and `open` follows with the connection. It sees to it that this is still wanted.
   */
  opensWithConnection(failure: unknown, open: () => unknown): boolean {
    if (this.lackAfter(failure) === 'answer') return false;
    const load = oneAtATime(async () => {
      await open();
      this.opening.update((opening) => opening.filter((other) => other !== part));
    });
    const part: KnownPart = { lacks: signal('connection'), load };
    this.opening.set([part]);
    return true;
  }

  /**
   * Tells whether a tap failed for want of a connection. If so, pages say that until the connection is back. Nothing is
   * repeated: the tap may pay.
   */
  waitsForConnection(failure: unknown): boolean {
    return this.opensWithConnection(failure, async () => {
      if (!(await reachesHost(this.network))) this.waitsForConnection(unconnected);
    });
  }

  add(part: KnownPart): () => void {
    this.parts.update((parts) => [...parts, part]);
    return () => this.parts.update((parts) => parts.filter((other) => other !== part));
  }

  lackAfter(failure: unknown): Lack {
    const { status } = (failure ?? {}) as { status?: unknown };
    return status === 0 || !this.network.isOnline() ? 'connection' : 'answer';
  }

  private load(parts: readonly KnownPart[], isAsked = false): void {
    for (const part of parts) if (untracked(part.lacks)) void part.load(isAsked);
  }
}

/**
 * Makes its caller a part of the page. `load` only reads: it comes at any time, and not only when the customer has
 * asked for it.
 */
export function pagePart(load: (isAsked: boolean) => unknown): PagePart {
  const parts = inject(PageParts);
  const pageName = ownPageName();
  const lacks = signal<Lack | undefined>(undefined);
  inject(DestroyRef).onDestroy(parts.add({ pageName, lacks, load: oneAtATime(load) }));

  const settle = (lack: Lack | undefined) => {
    lacks.set(lack);
    if (lack !== 'connection') parts.connectionWorks();
  };
  return {
    lacks,
    loaded: () => settle(undefined),
    failed: (failure) => {
      const lack = parts.lackAfter(failure);
      settle(lack);
      return lack;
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

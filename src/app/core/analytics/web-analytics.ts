import { Injectable, inject } from '@angular/core';
import { SETTINGS } from '../settings';
import { SessionState } from '../state/session-state';
import { generateUUId } from '../state/uuid';
import { storedKeys, storedText } from '../storage/stored-value';
import { withoutOneTimeValues } from './secrets';
import type { Properties } from './track-records';

interface CallOptions {
  campaign?: Properties;
  /** When it happened, for a call that had to wait. */
  timestamp?: Date;
}

interface SourceMiddleware {
  payload: { obj: object };
  next: (payload: { obj: object }) => void;
}

/** As much of the analytics library as the app uses. */
export interface AnalyticsLibrary {
  identify(userId: string, traits: Properties, options?: CallOptions): unknown;
  track(event: string, properties: Properties, options: CallOptions): unknown;
  page(name: string, properties: Properties, options: CallOptions): unknown;
  reset(): unknown;
  ready(callback: () => void): unknown;
  user(): { anonymousId(): string | null | undefined };
  setAnonymousId?(id: string): unknown;
  addSourceMiddleware?(middleware: (event: SourceMiddleware) => void): unknown;
}

declare global {
  interface Window {
    analytics?: AnalyticsLibrary;
  }
}

type Call = (library: AnalyticsLibrary, waited: Pick<CallOptions, 'timestamp'>) => unknown;

/**
 * The analytics library of the web build: the one on the page, else the packaged one, which loads after
 * the first screen. Calls made until then wait, in order. Without either, calls are dropped.
 */
@Injectable({ providedIn: 'root' })
export class WebAnalytics {
  private readonly writeKey = inject(SETTINGS).segmentWriteKey;
  private waiting: Call[] | undefined = this.writeKey && !window.analytics ? [] : undefined;
  private loading?: Promise<void>;
  private cutsAddresses = false;
  private earlierId = idOfEarlierVisit();
  /** From the end of a session on, what is on its way arrives also when the page is left, for Auth0's perhaps. */
  private readonly delivery = { keepalive: false };

  constructor() {
    inject(SessionState).onEnd(() => {
      this.delivery.keepalive = true;
      this.watchPageEnd();
    });
  }

  start(): Promise<void> {
    return (this.loading ??= this.load());
  }

  call(call: Call): void {
    if (!this.waiting) return this.pass(call, {});
    const timestamp = new Date();
    this.waiting.push((library) => call(library, { timestamp }));
  }

  /**
   * Gives the id of the visitor whom nobody has named yet. The app's requests need it sooner than the packaged
   * library can come, so that library takes over the id that they used: its own of an earlier visit, if there is one.
   */
  anonymousId(keep: (id: string | null | undefined) => void, known?: string): void {
    if (!this.waiting) return this.call((library) => library.ready(() => keep(window.analytics?.user().anonymousId())));
    const id = this.earlierId ?? known ?? generateUUId();
    this.call((library) => library.setAnonymousId?.(id));
    keep(id);
  }

  /** The next visitor is another one. */
  reset(): void {
    this.earlierId = undefined;
    // The page may be left before the library is there to do it.
    if (this.waiting) forgetEarlierVisit();
    this.call((library) => library.reset());
  }

  private async load(): Promise<void> {
    if (!this.waiting) return;
    // Where a library on the page would be, so that remote components find it, too.
    window.analytics ??= await packagedLibrary(this.writeKey, this.delivery).catch(() => undefined);
    if (this.delivery.keepalive) this.watchPageEnd();
    const calls = this.waiting;
    this.waiting = undefined;
    for (const call of calls) this.pass(call, {});
  }

  /** To be heard last: the library writes down then what it hasn't sent, with lines and contracts of who has signed out. */
  private watchPageEnd(): void {
    removeEventListener('pagehide', forgetUnsentEvents);
    addEventListener('pagehide', forgetUnsentEvents);
  }

  private pass(call: Call, waited: Pick<CallOptions, 'timestamp'>): void {
    // Looked up each time: a snippet on the page is replaced once its library has loaded.
    const library = window.analytics;
    if (!library) return;
    // Analytics never disturb the app, whether they throw or reject.
    new Promise((resolve) => {
      this.cutAddresses(library);
      resolve(call(library, waited));
    }).catch(() => undefined);
  }

  /** The library adds the page's address and referrer to every event by itself. */
  private cutAddresses(library: AnalyticsLibrary): void {
    if (this.cutsAddresses) return;
    this.cutsAddresses = true;
    library.addSourceMiddleware?.(({ payload, next }) => {
      payload.obj = withoutOneTimeValues(payload.obj);
      next(payload);
    });
  }
}

async function packagedLibrary(writeKey: string, delivery: { keepalive: boolean }): Promise<AnalyticsLibrary> {
  const { AnalyticsBrowser } = await import('@segment/analytics-next');
  // Else a link could name another user, or send events of its own.
  const integrations = { 'Segment.io': { deliveryStrategy: { config: delivery } } };
  const [library] = await AnalyticsBrowser.load({ writeKey }, { useQueryString: false, integrations });
  return library as unknown as AnalyticsLibrary;
}

function forgetUnsentEvents(): void {
  for (const key of storedKeys()) if (key.startsWith('persisted-queue:')) storedText(key).remove();
}

/** The library's cookies are those of the widest domain that the browser allows. */
function forgetEarlierVisit(): void {
  const names = location.hostname.split('.');
  const domains = names.map((_, place) => `; domain=${names.slice(place).join('.')}`);
  for (const cookie of ['ajs_user_id', 'ajs_anonymous_id'])
    for (const domain of ['', ...domains]) document.cookie = `${cookie}=; max-age=0; path=/${domain}`;
}

/** From the library's cookie, which the operator's other sites share. Older versions put it in quotes. */
function idOfEarlierVisit(): string | undefined {
  const cookie = /(?:^|; )ajs_anonymous_id=([^;]+)/.exec(document.cookie)?.[1];
  return cookie?.replace(/"|%22/g, '');
}

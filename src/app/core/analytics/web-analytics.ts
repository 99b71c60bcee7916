import { Injectable, inject } from '@angular/core';
import { SETTINGS } from '../settings';
import { SessionState } from '../state/session-state';
import { generateUUId } from '../state/uuid';
import { storedKeys, storedText } from '../storage/stored-value';
import { withoutOneTimeValues } from './secrets';
import type { Properties } from './track-records';

interface CallOptions {
  campaign?: Properties;
  /** Time at which the event happened, for a call that had to wait until the library was loaded. */
  timestamp?: Date;
}

interface SourceMiddleware {
  payload: { obj: object };
  next: (payload: { obj: object }) => void;
}

/** Functions of the analytics library that the app calls. */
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
 * Analytics library of the web build. Uses the library that a script on the page provides or, if there is none, the
 * packaged one, which loads after the first screen. Calls made until then wait, in order. If neither is available,
 * calls are dropped.
 */
@Injectable({ providedIn: 'root' })
export class WebAnalytics {
  private readonly writeKey = inject(SETTINGS).segmentWriteKey;
  private waiting: Call[] | undefined = this.writeKey && !window.analytics ? [] : undefined;
  private loading?: Promise<void>;
  private cutsAddresses = false;
  private earlierId = idOfEarlierVisit();
  /**
   * Settings of the analytics library's requests. After the end of a session, requests continue even if the page is
   * closed, because a sign-out may replace the app with Auth0's page for signing out.
   */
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
   * Passes the visitor's anonymous id to `keep`. Requests need the id even before the analytics library has loaded.
   * Until then, this method takes the id of an earlier visit or creates a new one, which the library later adopts.
   */
  anonymousId(keep: (id: string | null | undefined) => void, known?: string): void {
    if (!this.waiting) return this.call((library) => library.ready(() => keep(window.analytics?.user().anonymousId())));
    const id = this.earlierId ?? known ?? generateUUId();
    this.call((library) => library.setAnonymousId?.(id));
    keep(id);
  }

  /** Removes the visitor's anonymous id, so that the next visitor gets another one. */
  reset(): void {
    this.earlierId = undefined;
    // Delete the cookies with the visitor's ids now, because the page may be closed before the library has loaded and
    // can delete them.
    if (this.waiting) forgetEarlierVisit();
    this.call((library) => library.reset());
  }

  private async load(): Promise<void> {
    if (!this.waiting) return;
    // Store the library in this global variable, because remote components look for it there.
    window.analytics ??= await packagedLibrary(this.writeKey, this.delivery).catch(() => undefined);
    if (this.delivery.keepalive) this.watchPageEnd();
    const calls = this.waiting;
    this.waiting = undefined;
    for (const call of calls) this.pass(call, {});
  }

  /**
   * Deletes the events that the library stores when the page closes, because they contain lines and contracts of the
   * user who has signed out. The listener is added anew so that it runs after that of the library.
   */
  private watchPageEnd(): void {
    removeEventListener('pagehide', forgetUnsentEvents);
    addEventListener('pagehide', forgetUnsentEvents);
  }

  private pass(call: Call, waited: Pick<CallOptions, 'timestamp'>): void {
    // Read `window.analytics` for each call, because a script on the page first stores a substitute there, and replaces
    // it once its library has loaded.
    const library = window.analytics;
    if (!library) return;
    // Errors of the library must not disturb the app, whether it throws or rejects.
    new Promise((resolve) => {
      this.cutAddresses(library);
      resolve(call(library, waited));
    }).catch(() => undefined);
  }

  /** Removes one-time values from the page's address and referrer, which the library adds to every event. */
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
  // Turn `useQueryString` off. Otherwise a link to the app could name another user or send events of its own.
  const integrations = { 'Segment.io': { deliveryStrategy: { config: delivery } } };
  const [library] = await AnalyticsBrowser.load({ writeKey }, { useQueryString: false, integrations });
  return library as unknown as AnalyticsLibrary;
}

function forgetUnsentEvents(): void {
  for (const key of storedKeys()) if (key.startsWith('persisted-queue:')) storedText(key).remove();
}

/**
 * Deletes the library's cookies. The library sets them for the widest domain that the browser allows, so this function
 * deletes them for every possible domain.
 */
function forgetEarlierVisit(): void {
  const names = location.hostname.split('.');
  const domains = names.map((_, place) => `; domain=${names.slice(place).join('.')}`);
  for (const cookie of ['ajs_user_id', 'ajs_anonymous_id'])
    for (const domain of ['', ...domains]) document.cookie = `${cookie}=; max-age=0; path=/${domain}`;
}

/**
 * Reads the visitor's id from the library's cookie, which the operator's other sites share. Older versions put it in
 * quotes.
 */
function idOfEarlierVisit(): string | undefined {
  const cookie = /(?:^|; )ajs_anonymous_id=([^;]+)/.exec(document.cookie)?.[1];
  return cookie?.replace(/"|%22/g, '');
}

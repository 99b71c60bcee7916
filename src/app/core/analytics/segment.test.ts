/*
 * Tests `SegmentService` with the packaged library and a stubbed `fetch`, with a fake library on
 * `window.analytics`, and with the plugin of a simulated device. Calls enter through the service,
 * and the tests examine what comes out at the other end: request bodies, the calls that the fake
 * recorded, or the plugin's arguments. The last group tests how `CampaignService` stores and drops
 * campaign parameters. The tests share one document, so the address, the cookie and
 * `window.analytics` are restored after use.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { SimulatedDevice } from '@platform/simulated/simulated-device';
import { simulatedPlatform } from '@platform/simulated/simulated-platform';
import { webPlatform } from '@platform/web';
import { SETTINGS, type Settings } from '../settings';
import { SessionState } from '../state/session-state';
import { connectionType, segmentAnonymousId, userType, utmParams } from '../storage/stored-keys';
import { CampaignService } from './campaign.service';
import { SegmentService } from './segment.service';
import type { AnalyticsLibrary } from './web-analytics';

const web: Partial<Settings> = { countryCode: 'PA', isBrowserBuild: 'true', platformBuild: 'web', segmentWriteKey: '' };

/**
 * Call this before any `TestBed.inject`, and once per test, because TestBed can't be configured
 * again after its injector exists.
 */
function segmentWith(settings: Partial<Settings>, platform = webPlatform): SegmentService {
  TestBed.configureTestingModule({ providers: [...platform, { provide: SETTINGS, useValue: settings }] });
  return TestBed.inject(SegmentService);
}

/**
 * Creates a fake library that records its calls in `sent`, in order. `ready` runs its callback
 * immediately, so an anonymous id is stored before the requesting call returns. `track` is a mock,
 * so that tests can read its arguments or make it throw.
 */
function libraryOnPage() {
  const sent: string[] = [];
  const library = {
    identify: (userId: string) => sent.push(`identify ${userId}`),
    track: vi.fn((event: string) => sent.push(`track ${event}`)),
    page: (name: string) => sent.push(`page ${name}`),
    reset: () => sent.push('reset'),
    ready: (callback: () => void) => callback(),
    user: () => ({ anonymousId: () => 'anon-1' }),
  } satisfies AnalyticsLibrary;
  return { library, sent };
}

// A library left on the window would be picked up by the next test.
afterEach(() => {
  delete window.analytics;
});

describe('the packaged library', () => {
  const events: Record<string, unknown>[] = [];

  beforeEach(() => {
    events.length = 0;
    const answer = (body: object) => new Response(JSON.stringify(body));
    // Answers the request for the library's settings, and records the body of every other request
    // as an event, together with its `keepalive` flag.
    vi.stubGlobal('fetch', async (url: string, request?: RequestInit) => {
      if (url.endsWith('/settings')) return answer({ integrations: { 'Segment.io': { apiKey: 'key' } } });
      events.push({ ...JSON.parse(String(request?.body)), outlivesPage: request?.keepalive });
      return answer({});
    });
    // Each secret has its own number, so a failure shows which place leaked: 1 and 2 are in the
    // query, 3 in the fragment, 4 in the referrer. The test adds 5 in an event property.
    history.replaceState(null, '', '/ingresar?code=secret-1&utm_source=mail&state=secret-2#/?ott=secret-3');
    vi.spyOn(document, 'referrer', 'get').mockReturnValue('https://id.example/login?state=secret-4&lang=es');
  });
  afterEach(() => history.replaceState(null, '', '/'));

  test('sends the calls that waited in order, and no one-time value of any address', async () => {
    const segment = segmentWith({ ...web, segmentWriteKey: 'key' });
    // The id exists before the library is loaded. The events that wait must later carry this same
    // id.
    void segment.configureAnonymousid();
    const visitor = segment.getAnonymousId();
    expect(visitor).toBeTruthy();
    segment.setPage({ name: 'Splash Page' });
    segment.setIdentify({ userId: 'user-1', traits: {} });
    segment.setTracking({ event: 'Login Attempted', properties: { screen_path: '/x?ott=secret-5&tab=2' } });
    expect(events).toEqual([]);

    await segment.start();
    segment.setTracking({ event: 'Login Succeeded', properties: {} });
    // Three calls that waited and one made after the start give four requests. They are sent
    // asynchronously, so the test polls for them.
    await vi.waitFor(() => expect(events).toHaveLength(4), 15_000);

    // A tracked event is named by `event` and a page view by `name`. The identify call has
    // neither, so its `type` appears.
    expect(events.map(({ type, event, name }) => event ?? name ?? type)).toEqual([
      'Splash Page',
      'identify',
      'Login Attempted',
      'Login Succeeded',
    ]);
    expect(new Set(events.map(({ anonymousId }) => anonymousId))).toEqual(new Set([visitor]));
    expect(JSON.stringify(events)).not.toContain('secret-');
    // Only the values disappear: `ott=secret-5&tab=2` becomes `ott=&tab=2`. The search and the
    // referrer are not in the record that the caller passed, so they need cleaning too.
    expect(events[2]).toMatchObject({
      properties: { screen_path: '/x?ott=&tab=2', device_type: 'web' },
      context: {
        page: { search: '?code=&utm_source=mail&state=', referrer: 'https://id.example/login?state=&lang=es' },
      },
    });

    // The session ends right after this event. `keepalive` lets the browser finish the request
    // even if the page is left.
    segment.setTracking({ event: 'Logout Succeeded', properties: {} });
    TestBed.inject(SessionState).end();
    await vi.waitFor(() => expect(events.at(-1)).toMatchObject({ event: 'Logout Succeeded', outlivesPage: true }));
    // Allow the test 30 seconds, because a busy machine needs a while to load the large analytics package.
  }, 30_000);
});

test('an analytics library on the page is used at once, and its errors are ignored', () => {
  const { library, sent } = libraryOnPage();
  window.analytics = library;
  const segment = segmentWith({ ...web, segmentWriteKey: 'key' });
  segment.setTracking({ event: 'A', properties: {} });
  // Replaces the recording function for one call, so `B` is missing from `sent`. The later reset
  // must still arrive.
  library.track.mockImplementationOnce(() => {
    throw new Error('blocked');
  });
  segment.setTracking({ event: 'B', properties: {} });
  segment.clearIdentify();
  expect(sent).toEqual(['track A', 'reset']);
});

test("the visitor's anonymous id of an earlier visit stays in use until the user signs out", () => {
  // The cookie contains the id in encoded quotes, `%22known%22`. It takes precedence over `old`,
  // which the app itself has stored.
  document.cookie = 'ajs_anonymous_id=%22known%22';
  segmentAnonymousId.set('old');
  const segment = segmentWith({ ...web, segmentWriteKey: 'key' });
  void segment.configureAnonymousid();
  expect(segment.getAnonymousId()).toBe('known');
  segment.clearIdentify();
  void segment.configureAnonymousid();
  // After signing out, neither `known` nor `old` may return. The new id has 36 characters, the
  // length of a UUID.
  expect(segment.getAnonymousId()).toMatch(/^[\w-]{36}$/);
  document.cookie = 'ajs_anonymous_id=; max-age=0';
});

test('analytics calls are dropped if there is neither a key nor a library', async () => {
  const segment = segmentWith(web);
  segment.setTracking({ event: 'A', properties: {} });
  await segment.start();
  // The library appears only after `start`. It receives `B`, but `A` is not sent belatedly.
  const { library, sent } = libraryOnPage();
  window.analytics = library;
  segment.setTracking({ event: 'B', properties: {} });
  expect(sent).toEqual(['track B']);
});

test('the first read of the visitor’s anonymous id only requests it, and later reads return it', () => {
  window.analytics = libraryOnPage().library;
  const segment = segmentWith(web);
  // The stored id is read before the request is made. This read therefore returns undefined,
  // although the fake library supplies `anon-1` during the same call.
  expect(segment.getAnonymousId()).toBeUndefined();
  expect(segment.getAnonymousId()).toBe('anon-1');
  segment.clearIdentify();
  // Reads the storage directly, because `getAnonymousId` would request a new id.
  expect(segmentAnonymousId.get()).toBeUndefined();
});

test('reports a failed call without headers, tokens, codes and cards', () => {
  const { library } = libraryOnPage();
  window.analytics = library;
  // Each field exercises a different rule. `RefreshToken` is hidden by its name, and `value`
  // because its path `.error.body.otp.value` contains `otp`. The name `card` is not on the list,
  // so its number is hidden by its 16 digits. `Token expired` stays, because no digit follows the
  // name. The headers are not among the fields that are copied.
  const failure = {
    status: 500,
    url: 'https://api.example/login?code=123456',
    message: 'Http failure response for https://api.example/login?code=123456: 500',
    headers: { 'set-cookie': 'sid=abc' },
    error: {
      status: [{ code: 'LOGIN:ERR4', errorDetails: 'card 4111 1111 1111 1111 refused' }],
      body: {
        RefreshToken: 'opaque',
        otp: { value: 9876 },
        card: 4111111111111111,
        echo: '{"password":"hunter2","user":"ana"}',
        reasons: ['newPassword: "hunter2" is weak', 'password: hunter2 is weak', 'Token expired'],
        message: 'El código 123456 ha vencido',
      },
    },
  };
  const segment = segmentWith(web);
  // The three digits are hidden only because they follow `CVV`; the card number is recognised by
  // its length, despite the hyphens.
  const error_message = 'La tarjeta 4111-1111-1111-1111 con CVV 737 fue rechazada';
  segment.setTracking({ event: 'Server Response Failed', properties: { error_message, raw_response: failure } });
  // Status 0 means that the request got no answer, so there is no response to report.
  segment.setTracking({ event: 'Server Response Failed', properties: { raw_response: { status: 0 } } });

  // The second argument of `track` contains the properties.
  const [told, offline] = library.track.mock.calls.map((call) => (call as unknown[])[1]);
  expect(told).toMatchObject({
    error_message: 'La tarjeta *** con CVV *** fue rechazada',
    raw_response: {
      status: 500,
      url: 'https://api.example/login?code=',
      error: {
        status: [{ code: 'LOGIN:ERR4', errorDetails: 'card *** refused' }],
        body: {
          RefreshToken: '***',
          otp: { value: '***' },
          card: '***',
          echo: '{"password":"***","user":"ana"}',
          reasons: ['newPassword: "***" is weak', 'password: *** is weak', 'Token expired'],
          message: 'El código *** ha vencido',
        },
      },
    },
  });
  expect(JSON.stringify(told)).not.toMatch(/123456|cookie/);
  expect(offline).not.toHaveProperty('raw_response');
});

test.each([
  ['magic-link-authentication', 'Auth0'],
  ['sms', 'norvoId'],
])('after a sign-in link of the type %s, analytics names the authentication provider %s', (connection, provider) => {
  const { library } = libraryOnPage();
  window.analytics = library;
  userType.set('ott');
  connectionType.set(connection);
  // The service adds its sign-in fields after the caller's properties, so the provider replaces
  // `x`.
  segmentWith(web).setTracking({ event: 'A', properties: { authentication_provider: 'x' } });
  expect(library.track.mock.calls[0]).toMatchObject(['A', { authentication_provider: provider }, {}]);
});

test('a device sends events through its plugin with the campaign, and describes itself in page views only', () => {
  const device = new SimulatedDevice();
  const segment = segmentWith({ ...web, isBrowserBuild: 'false', platformBuild: 'android' }, simulatedPlatform(device));
  utmParams.set({ utm_source: 'mail' });
  segment.setTracking({ event: 'A', properties: { a: 1 } });
  segment.setPage({ name: 'P' });
  // `toEqual` requires the tracked data to be exactly `{ a: 1 }`, which proves that no device
  // fields were added. The stored `utm_source` arrives as `campaign.source`.
  expect(device.calls.map(({ call, args }) => [call, args[0]])).toEqual([
    ['track', { _sMessage: 'A', data: { a: 1 }, utm: { campaign: { source: 'mail' } } }],
    ['page', expect.objectContaining({ data: expect.objectContaining({ device_type: 'app', device_model: 'K1' }) })],
  ]);
});

describe('campaign parameters', () => {
  beforeEach(() => segmentWith(web));

  // A value extends past a second `=`, stays percent-encoded, and is left out if empty. A query
  // with only empty campaign parameters deletes the stored ones, whereas a query without any keeps
  // them.
  test.each([
    ['utm_source=a=b&utm_medium=&other=1', { utm_source: 'a=b' }],
    ['?utm_campaign=sol%20y%20mar', { utm_campaign: 'sol%20y%20mar' }],
    ['utm_source=&utm_medium=', undefined],
    ['tab=2', { utm_source: 'old' }],
  ])('are read from the query "%s"', (query, stored) => {
    // The old value shows whether the query replaced, deleted or kept what was stored.
    utmParams.set({ utm_source: 'old' });
    TestBed.inject(CampaignService).clearUTMParams(query);
    expect(utmParams.get()).toEqual(stored);
  });

  test('are dropped after more than 30 minutes without activity', () => {
    vi.useFakeTimers();
    const campaign = TestBed.inject(CampaignService);
    // Lets the given time pass, and only then runs the check that may drop the parameters.
    const after = (minutes: number) => {
      vi.advanceTimersByTime(minutes * 60_000);
      campaign.checkUTMParamsSession();
      return utmParams.get();
    };
    utmParams.set({ utm_source: 'mail' });
    // Before the timer is set, even 90 minutes don't drop anything.
    expect(after(90)).toBeDefined();
    campaign.setTimerForUTMParams();
    expect(after(30)).toBeDefined();
    // An hour has passed since the timer was set, but the previous check counted as activity and
    // restarted the 30 minutes. Exactly 30 is still allowed; 31 is not.
    expect(after(30)).toBeDefined();
    expect(after(31)).toBeUndefined();
    vi.useRealTimers();
  });
});

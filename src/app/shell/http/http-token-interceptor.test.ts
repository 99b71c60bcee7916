/*
 * Checks what HttpTokenInterceptor does to outgoing requests and to their answers, with a testing
 * controller in place of the network. Before each test the stored and live tokens are filled and
 * the expiry is put a minute ahead, so that requests leave at once without a renewal. `leaving`
 * subscribes to a request and takes it from the controller, and `headersOf` reduces it to the
 * headers that matter here. Tests about answers flush them by hand.
 */
import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { type Observable, lastValueFrom, of } from 'rxjs';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { DeviceClockService } from '@core/session/device-clock.service';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { SessionState } from '@core/state/session-state';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { audience, idToken, tokenExpiry, userUUID } from '@core/storage/stored-keys';
import { HttpTokenInterceptor } from './http-token-interceptor';

/**
 * The identity address lies below `unaraServerUrl`, so both bases match its requests and the
 * longer one has to win. The empty `legacyServerUrl` must match nothing.
 */
const settings = {
  appVersion: '4.0.0',
  unaraServerUrl: 'https://app.test/back',
  legacyServerUrl: '',
  cmsServerUrl: 'https://app.test/content',
  identityServerUrl: 'https://app.test/back/identity',
  identityApiKey: 'key',
  AUTH0_DOMAIN: 'tenant.test',
  AUTH0_CLIENT_ID: 'client',
};
const trace = { creationChannel: 'viredove', creationChannelType: 'email' };
const json = 'application/json';

let http: HttpClient;
let sent: HttpTestingController;
/**
 * Feeds both `validateAuth0UnaraCountries` and `isAuth0Session` below, so one return value
 * switches the country for the two.
 */
const isAuth0Country = vi.fn();
const presentAWSTimeAlert = vi.fn();

beforeEach(() => {
  isAuth0Country.mockReturnValue(false);
  presentAWSTimeAlert.mockReset();
  idToken.set('id');
  userUUID.set('u1');
  // An expiry in the past would hold requests back for a renewal, and `leaving` would not find
  // them at once.
  tokenExpiry.set(String(Date.now() + 60_000));
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([HttpTokenInterceptor])),
      provideHttpClientTesting(),
      { provide: SETTINGS, useValue: settings },
      {
        provide: TokensService,
        useValue: {
          // Has to emit a value, because the interceptor sends the request from the `switchMap`
          // behind it.
          updateToken: () => of(undefined),
          validateAuth0UnaraCountries: isAuth0Country,
          isAuth0Session: () => isAuth0Country() && audience.get() === 'client',
        },
      },
      { provide: DeviceIdentityService, useValue: { getTraceObject: () => trace } },
      { provide: DeviceClockService, useValue: { presentAWSTimeAlert } },
    ],
  });
  http = TestBed.inject(HttpClient);
  sent = TestBed.inject(HttpTestingController);
  TestBed.inject(LiveTokensService).idToken.set('id');
  TestBed.inject(LiveTokensService).refreshToken.set('refresh');
});

/** Sends a request, and returns it with the headers and fields that the interceptor has added. */
function leaving(request: Observable<unknown>) {
  request.subscribe({ error: () => undefined });
  // Fails unless exactly one request is open. The match also takes it off the controller's list,
  // so a test can call this several times.
  return sent.expectOne(() => true).request;
}

/**
 * Includes the marker `noToken`, so that comparing the result with `toEqual` also fails if the
 * marker is left on the request.
 */
const names = [
  'Authorization',
  'x-api-key',
  'x-refresh-token',
  'x-id-token',
  'client-version',
  'Content-Type',
  'noToken',
];
const headersOf = (url: string, headers: Record<string, string> = {}) => {
  const request = leaving(http.get(url, { headers }));
  return Object.fromEntries(
    names.flatMap((name) => (request.headers.has(name) ? [[name, request.headers.get(name)]] : [])),
  );
};

const toApp = { 'Content-Type': json, 'client-version': '4.0.0' };
const toUser = { 'Content-Type': json, Authorization: 'Bearer id', 'x-api-key': 'key' };

describe('headers of a request', () => {
  // `/users/me/accounts/mobile?a=b` lies under the identity address, `/users/me` and
  // `/users/me/accounts`. The last is the longest, so its rules add the refresh token.
  test.each<[string, Record<string, string>]>([
    ['https://app.test/back/api/v2.0/offers', { ...toApp, Authorization: 'Bearer id' }],
    ['https://app.test/content/api/account/1', { ...toApp, Authorization: 'Bearer id' }],
    ['https://app.test/back/identity/auth/login', { 'x-api-key': 'key' }],
    ['https://app.test/back/identity/users/me', toUser],
    ['https://app.test/back/identity/users/u1/contact-mediums/phones', toUser],
    ['https://app.test/back/identity/users/me/accounts/mobile?a=b', { ...toUser, 'x-refresh-token': 'refresh' }],
    [
      'https://app.test/back/identity/auth/refresh-token',
      { 'x-api-key': 'key', 'x-refresh-token': 'refresh', 'x-id-token': 'id' },
    ],
  ])('adds the keys and tokens that %s needs', (url, headers) => expect(headersOf(url)).toEqual(headers));

  test.each([
    'https://app.test.evil.test/back/api',
    'https://evil.test/back/identity/users/me',
    'https://evil.test/?next=https://app.test/back/identity/users/me',
    'https://app.test@evil.test/back/identity/users/me',
    'http://app.test/back/api',
    'https://app.test/backdoor/api',
    'https://app.test/back/../other',
    'assets/i18n/sv.json',
  ])('adds none to %s, which is another server', (url) => expect(headersOf(url)).toEqual({}));

  // The marker is deleted before the rules are looked up, so it doesn't reach servers without
  // rules either.
  test('removes the marker "noToken" from requests to every server', () => {
    expect(headersOf('https://app.test/back/api/app/configuration', { noToken: 'true' })).toEqual(toApp);
    expect(headersOf('https://evil.test/', { noToken: 'true' })).toEqual({});
  });

  test('does not send the refresh token of an Auth0 session', () => {
    isAuth0Country.mockReturnValue(true);
    audience.set('client');
    expect(headersOf('https://app.test/back/identity/users/me/accounts')).toEqual(toUser);
  });

  test('keeps the headers that the upload of a face scan already has', () => {
    const upload = http.post(
      'https://app.test/back/identity/users/me/ekyc/live-facemaps',
      {},
      {
        headers: { 'x-user-agent': 'scan', 'Content-Type': 'text/scan' },
      },
    );
    const { headers } = leaving(upload);
    expect([headers.get('Content-Type'), headers.get('x-user-agent')]).toEqual(['text/scan', 'scan']);
    // `keepsOwnHeaders` protects only what the caller has set, so the missing token is still
    // added.
    expect(headers.get('Authorization')).toBe('Bearer id');
  });
});

test('only answers to requests without a token may be cached by the browser', () => {
  const cacheOf = (path: string, noToken: string) =>
    leaving(http.get(`https://app.test/back${path}`, { headers: { noToken } })).cache;
  expect(cacheOf('/identity/users/me', 'false')).toBe('no-store');
  expect(cacheOf('/api/v2.0/offers', 'false')).toBe('no-store');
  expect(cacheOf('/api/login/configuration', 'true')).toBeUndefined();
});

test('write requests tell the identity back end in `trace` how the user signed in, and keep its other fields', () => {
  const body = { name: 'Ana', trace: { creationChannel: 'other', step: 1 } };
  const url = 'https://app.test/back/identity/users';
  // The app's channel wins over `other`, while `step`, which the app doesn't set, survives the
  // merge.
  expect(leaving(http.post(url, body)).body).toEqual({ name: 'Ana', trace: { ...trace, step: 1 } });
  expect(leaving(http.delete(url)).body).toEqual({ trace });
  expect(leaving(http.post('https://app.test/back/api', { name: 'Ana' })).body).toEqual({ name: 'Ana' });
});

test('a sign-in by a link sends the name of the identity provider instead of `trace`', () => {
  isAuth0Country.mockReturnValue(true);
  // This path has a rule of its own with `provider`. Its base is longer than the identity address,
  // so it replaces `trace`.
  const request = leaving(http.post('https://app.test/back/identity/auth/login/ott', { ott: '1' }));
  expect(request.body).toEqual({ ott: '1', idp: 'auth0', appClientId: 'client' });
});

test('accepts plain text as the answer to a password change at Auth0', async () => {
  const answer = lastValueFrom(http.post('https://tenant.test/dbconnections/change_password', {}));
  sent.expectOne(() => true).flush('We have sent an e-mail.');
  expect(await answer).toBe('We have sent an e-mail.');
});

test('cancels open requests when the session ends', async () => {
  // Cancelling completes the answer without a value, for which `lastValueFrom` would reject if it
  // had no default.
  const answer = lastValueFrom(http.get('https://app.test/back/api'), { defaultValue: 'dropped' });
  const request = sent.expectOne(() => true);
  TestBed.inject(SessionState).end();
  expect(request.cancelled).toBe(true);
  expect(await answer).toBe('dropped');
});

// The alert needs both a signed request, which is a PATCH under `/users/`, and a message about the
// time. The second row lacks the message, the third the method.
test.each([
  ['PATCH', '/users/me/accounts', 'Signature expired: now', 1],
  ['PATCH', '/users/me/accounts', 'Not allowed', 0],
  ['GET', '/users/me', 'Signature expired: now', 0],
])('%s %s, refused with "%s", shows the clock alert %i times', (method, path, message, times) => {
  const url = settings.identityServerUrl + path;
  http.request(method, url).subscribe({ error: () => undefined });
  sent.expectOne(url).flush({ message }, { status: 403, statusText: 'Forbidden' });
  expect(presentAWSTimeAlert).toHaveBeenCalledTimes(times);
});

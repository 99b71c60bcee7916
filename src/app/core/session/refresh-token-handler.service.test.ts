/*
 * Runs token renewals against fake back ends and checks three things: the result that the caller
 * gets, the notice that the user sees, and the tokens that stay stored. The settings and the
 * stored audience decide which fake is asked: the identity back end, the Auth0 web client or the
 * Auth0 call for devices. `beforeEach` stores an expired session, `setUp` then builds the handler,
 * and a test changes stored keys or mocks before it starts the renewal. The later tests control
 * when an answer arrives, to cover slow answers, other browser tabs and a sign-out in between.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { BiometricError } from '@platform/biometric-prompt';
import { IdentityApiService } from '../api/identity-api.service';
import { EventsService } from '../events/events.service';
import type { Settings } from '../settings';
import {
  audience,
  idToken,
  isBiometricsEnabled,
  refreshToken,
  tokenExpiry,
  tokenLocalRequestTime,
  tokenServerRequestTime,
  userUUID,
} from '../storage/stored-keys';
import { LiveTokensService } from '../state/live-tokens.service';
import { Auth0Client } from './auth0-client';
import { BiometricsService } from './biometrics.service';
import { RefreshTokenHandlerService } from './refresh-token-handler.service';
import { renewalResultOf } from './renewal-methods.service';
import { SessionEndService } from './session-end.service';
import { SessionState } from '../state/session-state';
import { MemoryStore, testSession, tokenWith } from './testing/test-session';

const userTokenRefresh = vi.fn();
const refreshTokenForAuth0Device = vi.fn();
const getTokens = vi.fn();
const clearSession = vi.fn();
const showBiometric = vi.fn();
const notice = vi.fn();

const onWeb: Partial<Settings> = { isBrowserBuild: 'true' };
const onDevice: Partial<Settings> = { isBrowserBuild: 'false', platformBuild: 'android' };
const withAuth0: Partial<Settings> = { auth0Enabled: 'true', AUTH0_CLIENT_ID: 'client' };

function setUp(settings: Partial<Settings>): RefreshTokenHandlerService {
  TestBed.configureTestingModule({
    providers: [
      testSession(settings, new MemoryStore()),
      { provide: IdentityApiService, useValue: { userTokenRefresh, refreshTokenForAuth0Device } },
      { provide: Auth0Client, useValue: { getTokens } },
      {
        provide: BiometricsService,
        useValue: {
          showBiometric,
          isAvailable: async () => 'finger',
          // Runs the work at once, so that the biometric prompt is reached without a real page to
          // blur.
          behindBluredBackground: (work: () => unknown) => work(),
        },
      },
      { provide: SessionEndService, useValue: { clearSession } },
      { provide: TranslateService, useValue: {} },
    ],
  });
  TestBed.inject(EventsService).subscribe('session_clear_on_token_expired', notice);
  return TestBed.inject(RefreshTokenHandlerService);
}

beforeEach(() => {
  // The mocks are shared by the tests in this file, so their answers and call counts must not
  // carry over.
  vi.resetAllMocks();
  idToken.set('old');
  userUUID.set('u1');
  // Equals `AUTH0_CLIENT_ID` in `withAuth0`. With another audience, the identity back end renews
  // the session, even if Auth0 is enabled.
  audience.set('client');
  refreshToken.set('a.b.c.d.e');
  tokenExpiry.set(String(Date.now() - 1000));
});

const refusal = new HttpErrorResponse({ status: 403, error: { message: 'Invalid grant' } });
/**
 * Has the same status as `refusal`. Only the message tells a wrong clock from a refused token.
 */
const skewed = new HttpErrorResponse({ status: 403, error: { message: 'Signature expired: 10:00' } });
/**
 * The `error` field separates the two Auth0 failures: this one ends as `refused`, the next one as
 * `serverError`.
 */
const auth0Refusal = Object.assign(new Error('Login required'), { error: 'login_required' });
const auth0Trouble = Object.assign(new Error('HTTP error'), { error: 'request_error' });

const web0 = { ...onWeb, ...withAuth0 };
const device0 = { ...onDevice, ...withAuth0 };

// The number in each row is how many requests one renewal makes: three to a back end that keeps
// failing, but only one through the Auth0 web client. The last value says whether the notice
// offers a retry. In the device row the mock returns the error as a value instead of rejecting,
// and it must still count as a refusal.
test.each([
  [
    'the identity back end refuses a renewal',
    onWeb,
    userTokenRefresh,
    () => Promise.reject(refusal),
    3,
    'refused',
    true,
  ],
  [
    'the identity back end refuses a renewal because the device’s clock is wrong',
    onWeb,
    userTokenRefresh,
    () => Promise.reject(skewed),
    3,
    'clockIsWrong',
    true,
  ],
  ['the identity back end returns no tokens', onWeb, userTokenRefresh, async () => ({ body: {} }), 3, 'refused', true],
  ['the Auth0 web client reports a refusal', web0, getTokens, () => Promise.reject(auth0Refusal), 1, 'refused', false],
  [
    'the Auth0 web client reports an error of its back end',
    web0,
    getTokens,
    () => Promise.reject(auth0Trouble),
    1,
    'serverError',
    true,
  ],
  ['Auth0 refuses a renewal on a device', device0, refreshTokenForAuth0Device, async () => refusal, 3, 'refused', true],
] as const)('shows a notice when %s', async (_, settings, renew, answer, times, name, isShowRetryButton) => {
  renew.mockImplementation(answer);
  expect(await setUp(settings).callRefreshToken()).toBe(name);
  expect(renew).toHaveBeenCalledTimes(times);
  expect(notice).toHaveBeenCalledExactlyOnceWith({ name, isShowRetryButton });
});

test('shows a notice about a refusal unless every caller asked for a quiet renewal', async () => {
  userTokenRefresh.mockRejectedValue(refusal);
  const handler = setUp(onWeb);
  await handler.callRefreshToken({ quiet: true });
  expect(notice).not.toHaveBeenCalled();
  // The two calls overlap. One of them isn't quiet, so the notice appears, but only once for both.
  await Promise.all([handler.callRefreshToken({ quiet: true }), handler.callRefreshToken()]);
  expect(notice).toHaveBeenCalledOnce();
});

test('starts no renewal for an expired token that was renewed already', async () => {
  // `exp` is in seconds, not milliseconds, so this token is valid for another hour.
  const renewed = tokenWith({ exp: Date.now() / 1000 + 3600 });
  userTokenRefresh.mockResolvedValue({ body: { IdToken: renewed } });
  const handler = setUp(onWeb);
  await handler.callRefreshToken({ skipChecks: true, expired: 'old' });
  // The stored token is no longer `old`, so this caller only needs the new one. Naming the current
  // token as expired, as below, does cause a second request.
  expect(await handler.callRefreshToken({ skipChecks: true, expired: 'old' })).toBe('renewed');
  expect(userTokenRefresh).toHaveBeenCalledOnce();
  await handler.callRefreshToken({ skipChecks: true, expired: renewed });
  expect(userTokenRefresh).toHaveBeenCalledTimes(2);
});

test('a session from before the move to Auth0 is renewed by the identity back end', async () => {
  audience.set('older');
  userTokenRefresh.mockResolvedValue({ body: { IdToken: tokenWith({}) } });
  expect(await setUp({ ...onWeb, ...withAuth0 }).callRefreshToken()).toBe('renewed');
});

// Neither failure says anything about the session itself, so there is no notice, unlike for
// `request_error` above.
test.each([
  ['no connection', new TypeError('Failed to fetch')],
  ['a long renewal in another browser tab', Object.assign(new Error('Timeout'), { error: 'timeout' })],
])('keeps the session when the Auth0 web client reports %s', async (_, failure) => {
  getTokens.mockRejectedValue(failure);
  expect(await setUp({ ...onWeb, ...withAuth0 }).callRefreshToken()).toBe('unanswered');
  expect(notice).not.toHaveBeenCalled();
});

test.each<[string, () => Promise<unknown>]>([
  ['refused', () => Promise.reject(refusal)],
  ['answered later', async () => ({ body: { IdToken: tokenWith({ iat: 1 }) } })],
])('uses the newer tokens of another browser tab when its own request is %s', async (_, answer) => {
  const newest = tokenWith({ iat: 2 });
  userTokenRefresh.mockImplementation(() => {
    // Stands for the other tab, which stores its tokens while this tab's request is still under
    // way.
    idToken.set(newest);
    tokenExpiry.set(String(Date.now() + 1000));
    // In the second row the answer has `iat` 1 and the stored token has `iat` 2, so the answer
    // must not replace it.
    return answer();
  });
  expect(await setUp(onWeb).callRefreshToken()).toBe('renewed');
  expect([idToken.get(), TestBed.inject(LiveTokensService).idToken()]).toEqual([newest, newest]);
  // A refusal normally leads to three requests. Here the newer tokens end the renewal after the
  // first, without a notice.
  expect([userTokenRefresh.mock.calls.length, notice.mock.calls.length]).toEqual([1, 0]);
});

// The body matters as well as the status: a 403 with a JSON message is a refusal, but a 403 with
// an HTML page didn't come from the back end and must not end the session. 502 and 429 count as
// server errors.
test.each([
  ['a refusal', 401, { message: 'Invalid' }, 'refused'],
  ['an empty answer', 200, null, 'unanswered'],
  ['the login page of a network', 200, { error: new SyntaxError(), text: '<html>' }, 'unanswered'],
  ['the page of a firewall', 403, '<html>', 'unanswered'],
  ['a gateway that can’t reach the back end', 502, '<html>', 'serverError'],
  ['too many requests', 429, {}, 'serverError'],
])('%s counts as the result $3', (_, status, error, end) => {
  expect(renewalResultOf(new HttpErrorResponse({ status, error }))).toBe(end);
});

test('a renewal of the session is refused when there is no refresh token', async () => {
  refreshToken.remove();
  expect(await setUp(onWeb).callRefreshToken()).toBe('refused');
  expect([userTokenRefresh.mock.calls.length, notice.mock.calls]).toEqual([
    0,
    [[{ name: 'refused', isShowRetryButton: false }]],
  ]);
});

test('a renewal reports a clock that runs ahead, and requests no tokens', async () => {
  // The last tokens came when the server's clock was two hours (7,200,000 ms) behind the device's.
  // That is enough to stop before any request, and the notice offers no retry.
  tokenServerRequestTime.set(String(Date.now() - 7_200_000));
  tokenLocalRequestTime.set(String(Date.now()));
  expect(await setUp(onWeb).callRefreshToken()).toBe('clockIsWrong');
  const told = { name: 'clockIsWrong', isShowRetryButton: false };
  expect([userTokenRefresh.mock.calls.length, notice.mock.calls]).toEqual([0, [[told]]]);
});

test('signs the user out when they fail the biometric prompt, and can renew the next session', async () => {
  isBiometricsEnabled.set('true');
  userTokenRefresh.mockResolvedValue({ body: { IdToken: tokenWith({}) } });
  // Only the first prompt fails. If the two calls below each showed their own prompt, the second
  // would pass and return `renewed`.
  showBiometric.mockRejectedValueOnce(new BiometricError(-999));
  const handler = setUp(onDevice);
  expect(await Promise.all([handler.callRefreshToken(), handler.callRefreshToken()])).toEqual([
    'signedOut',
    'signedOut',
  ]);
  expect([clearSession.mock.calls.length, userTokenRefresh.mock.calls.length]).toEqual([1, 0]);
  expect(await handler.callRefreshToken()).toBe('renewed');
});

test('a renewal stops waiting after 20 seconds, but stores an answer that arrives later', async () => {
  // Only the interval functions are fake, so advancing the time fires intervals while `Date` and
  // `setTimeout` stay real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const IdToken = tokenWith({});
  let answer: (tokens: unknown) => void = () => undefined;
  userTokenRefresh.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const renewal = setUp(onWeb).callRefreshToken();
  await vi.waitFor(() => expect(userTokenRefresh).toHaveBeenCalled());
  vi.advanceTimersByTime(20_000);
  vi.useRealTimers();
  expect(await renewal).toBe('unanswered');
  // The caller already has its result, but the tokens are still worth storing.
  answer({ body: { IdToken } });
  await vi.waitFor(() => expect(idToken.get()).toBe(IdToken));
});

test('a renewal returns the result of the last complete attempt when the next one takes too long', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  userTokenRefresh
    .mockRejectedValueOnce(new HttpErrorResponse({ status: 504 }))
    .mockReturnValue(new Promise(() => undefined));
  const renewal = setUp(onWeb).callRefreshToken();
  await vi.waitFor(() => expect(userTokenRefresh).toHaveBeenCalled());
  // The async variant lets promises settle between timers, so the second attempt can start after
  // the 504. That attempt never ends, so the result is `serverError` from the first one, not
  // `unanswered`.
  await vi.advanceTimersByTimeAsync(20_000);
  vi.useRealTimers();
  expect(await renewal).toBe('serverError');
  expect(notice).toHaveBeenCalledExactlyOnceWith({ name: 'serverError', isShowRetryButton: true });
});

test('a renewal ignores an answer that arrives after the sign-out', async () => {
  let answer: (tokens: unknown) => void = () => undefined;
  userTokenRefresh.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const renewal = setUp(onWeb).callRefreshToken();
  await vi.waitFor(() => expect(userTokenRefresh).toHaveBeenCalled());
  // The session has to end before the answer arrives, or the tokens would be stored rightly.
  idToken.remove();
  TestBed.inject(SessionState).end();
  answer({ body: { IdToken: tokenWith({}) } });
  expect(await renewal).toBe('signedOut');
  // Leaves time for a late write. Without the wait, the check could pass before the tokens were
  // stored.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(idToken.get()).toBeUndefined();
});

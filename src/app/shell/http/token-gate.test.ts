/*
 * Drives the token gate through the interceptor and the session's renewal, while the testing
 * controller plays the back ends. The stored token has expired before each test, so requests wait
 * for a renewal at the identity address unless a test moves the expiry ahead. `ask` and `pay`
 * start requests, `leaving` collects what has been sent, and the test answers by hand in the order
 * it wants to examine. Messages to the user end up in `notices`, and `back.verify()` checks that
 * no request is left open.
 */
import { HttpClient, HttpContext, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, type TestRequest, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { MenuController } from '@ionic/angular/menu-controller';
import { TranslateService } from '@ngx-translate/core';
import { lastValueFrom } from 'rxjs';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { paying } from '@core/api/followed-payment';
import { Unpaid } from '@core/api/paying-request';
import { isRefusal, hadNoEffect } from '@core/api/verdict';
import { EventsService } from '@core/events/events.service';
import { SessionState } from '@core/state/session-state';
import { MemoryStore, testSession, tokenWith } from '@core/session/testing/test-session';
import {
  idToken,
  refreshToken,
  tokenExpiry,
  tokenLocalRequestTime,
  tokenServerRequestTime,
  userUUID,
} from '@core/storage/stored-keys';
import { HttpTokenInterceptor } from './http-token-interceptor';

const identityServerUrl = 'https://identity.test';
const renewalUrl = `${identityServerUrl}/auth/refresh-token`;
const refused = { status: 401, statusText: 'Unauthorized' };

let http: HttpClient;
let back: HttpTestingController;
const notices: unknown[] = [];

beforeEach(() => {
  const settings = { identityServerUrl, unaraServerUrl: 'https://app.test', cmsServerUrl: '', legacyServerUrl: '' };
  TestBed.configureTestingModule({
    providers: [
      testSession(settings, new MemoryStore()),
      provideHttpClient(withInterceptors([HttpTokenInterceptor])),
      provideHttpClientTesting(),
      { provide: MenuController, useValue: { enable: async () => undefined } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  http = TestBed.inject(HttpClient);
  back = TestBed.inject(HttpTestingController);
  notices.length = 0;
  TestBed.inject(EventsService).subscribe('session_clear_on_token_expired', (notice) => notices.push(notice));

  idToken.set('old');
  userUUID.set('u1');
  refreshToken.set('a.b.c.d.e');
  tokenExpiry.set(String(Date.now() - 1));
});
afterEach(() => vi.useRealTimers());

/**
 * Sends requests and returns their answers. For a request that fails, returns the message that the user would see, or
 * the status.
 */
const ask = (count: number) =>
  Promise.all(
    Array.from({ length: count }, (_, i) =>
      lastValueFrom(http.get(`https://app.test/${i}`), { defaultValue: 'dropped' }).catch(
        ({ status, error }) => error?.message ?? status,
      ),
    ),
  );

/** Waits until `count` requests to an address have been sent, and returns them. */
async function leaving(url: string, count = 1): Promise<TestRequest[]> {
  // `match` takes requests off the controller's list, so what an earlier try found must be kept
  // here while `waitFor` repeats the callback.
  const found: TestRequest[] = [];
  await vi.waitFor(
    () => {
      found.push(...back.match((request) => request.url.startsWith(url)));
      // Throws until the number is reached. A surplus request makes it fail for good, so one
      // renewal really means one.
      expect(found).toHaveLength(count);
    },
    { interval: 1 },
  );
  return found;
}
const toApp = (count: number) => leaving('https://app.test/', count);
const bearersOf = (requests: TestRequest[]) => requests.map(({ request }) => request.headers.get('Authorization'));

const newToken = tokenWith({ exp: Date.now() / 1000 + 3600 });
const renew = async () =>
  (await leaving(renewalUrl))[0].flush({ body: { IdToken: newToken, RefreshToken: 'n.e.w.e.r' } });

test('five requests with an expired token wait for one renewal and are sent with the new token', async () => {
  const answers = ask(5);
  await renew();
  const requests = await toApp(5);
  expect(bearersOf(requests)).toEqual(Array(5).fill(`Bearer ${newToken}`));
  requests.forEach((request) => request.flush('answer'));
  expect(await answers).toEqual(Array(5).fill('answer'));
  back.verify();
});

describe('a token that the back end finds expired', () => {
  // Runs after the outer `beforeEach` and overrides its expired time: the device takes the token
  // for valid, and only the back end refuses it.
  beforeEach(() => tokenExpiry.set(String(Date.now() + 60_000)));

  test('is renewed once, and each request is sent again once, however late it is refused', async () => {
    const answers = ask(4);
    const [last, ...first] = await toApp(4);
    first.forEach((request) => request.flush({ message: 'Expired token' }, refused));
    await renew();
    const again = await toApp(3);
    // Refused only after the renewal. It was sent with `old`, but the live token is newer by now,
    // so the gate repeats it at once: 3 + 1 = 4 repeats for one renewal.
    last.flush({ message: 'Expired token' }, refused);
    again.push(...(await toApp(1)));

    expect(bearersOf(again)).toEqual(Array(4).fill(`Bearer ${newToken}`));
    expect(again[0].request.headers.has('client-version')).toBe(false);
    // A second refusal is final. The gate removes the message, so `ask` falls back to the status.
    again.forEach((request) => request.flush({ message: 'Expired token' }, refused));
    expect(await answers).toEqual([401, 401, 401, 401]);
    back.verify();
  });

  test('leaves a change undone, but doesn’t count as a refusal of what was sent', async () => {
    const answer = lastValueFrom(http.post('https://app.test/password', {})).catch((failure) => failure);
    (await toApp(1))[0].flush({ message: 'Expired token' }, refused);
    await renew();
    (await toApp(1))[0].flush({ message: 'Expired token' }, refused);
    const failure = await answer;
    expect([hadNoEffect(failure), isRefusal(failure)]).toEqual([true, false]);
  });

  // A lower-case first letter is enough to make it an ordinary failure: no renewal, and the
  // message reaches the caller.
  test('is recognised only by the exact message', async () => {
    const answers = ask(1);
    (await toApp(1))[0].flush({ message: 'expired token' }, refused);
    expect(await answers).toEqual(['expired token']);
    back.verify();
  });
});

test('shows one message after three refused renewals in a row, and ends waiting requests without a value', async () => {
  const answers = ask(3);
  for (let attempt = 0; attempt < 3; attempt++) (await leaving(renewalUrl))[0].flush({}, refused);
  expect(await answers).toEqual(['dropped', 'dropped', 'dropped']);
  expect(notices).toEqual([{ name: 'refused', isShowRetryButton: true }]);
  back.verify();
});

describe('a payment', () => {
  const pay = () => {
    // The payment and the request must share this object, because the interceptor notes in it
    // whether the request still waits for a token.
    const context = new HttpContext();
    const request = paying()(http.post('https://app.test/pay', {}, { context }), context);
    return lastValueFrom(request, { defaultValue: 'dropped' }).catch((failure) => failure);
  };
  const refuseRenewal = async () => {
    for (let attempt = 0; attempt < 3; attempt++) (await leaving(renewalUrl))[0].flush({}, refused);
  };

  // The gate never calls `send` here, so the mark that the interceptor set beforehand still says
  // that nothing has left.
  test('is unpaid if the session can’t be renewed before it is sent', async () => {
    const end = pay();
    await refuseRenewal();
    expect(await end).toEqual(new Unpaid());
  });

  // The status 401 sets the mark again, as the back end refused the payment without carrying it
  // out.
  test('is unpaid if it was refused for its token and the session can’t be renewed', async () => {
    tokenExpiry.set(String(Date.now() + 60_000));
    const end = pay();
    (await toApp(1))[0].flush({ message: 'Expired token' }, refused);
    await refuseRenewal();
    expect(await end).toEqual(new Unpaid());
  });

  test('may have been made if the session ends before its answer arrives', async () => {
    tokenExpiry.set(String(Date.now() + 60_000));
    const end = pay();
    // Ending the session before the payment has left would make it unpaid. Once it is sent, its
    // mark is cleared and the outcome is unknown.
    await toApp(1);
    TestBed.inject(SessionState).end();
    expect(await end).toBe('dropped');
  });
});

test('tries three renewals, 3 seconds apart, while offline, then sends the requests with the old token', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
  const answers = ask(2);
  for (let attempt = 1; attempt <= 3; attempt++) {
    (await leaving(renewalUrl))[0].error(new ProgressEvent('error'));
    // 2900 ms after a failure there must be no new attempt yet; another 100 ms complete the 3
    // seconds. After the third failure none follows.
    await vi.advanceTimersByTimeAsync(attempt < 3 ? 2900 : 0);
    back.expectNone(renewalUrl);
    await vi.advanceTimersByTimeAsync(attempt < 3 ? 100 : 0);
  }
  const requests = await toApp(2);
  expect(bearersOf(requests)).toEqual(['Bearer old', 'Bearer old']);
  requests[0].error(new ProgressEvent('error'));
  // Would normally start a renewal. After a failed one the gate doesn't try again, and the caller
  // sees the bare status.
  requests[1].flush({ message: 'Expired token' }, refused);
  expect(await answers).toEqual([0, 401]);
  expect(notices).toEqual([]);
  back.verify();
});

test('renews a token that the back end refuses, even if the device’s clock runs so far ahead that new tokens seem expired', async () => {
  // Puts the device 7,200,000 ms, two hours, ahead of the server. A new token that lasts one hour
  // then seems expired from the start.
  tokenServerRequestTime.set(String(Date.now() - 7_200_000));
  tokenLocalRequestTime.set(String(Date.now()));
  const answers = ask(1);
  const [first] = await toApp(1);
  first.flush({ message: 'Expired token' }, refused);
  // The refusal makes the gate renew with `skipChecks`, so the wrong clock no longer holds the
  // renewal back.
  await renew();
  const [again] = await toApp(1);
  again.flush('answer');
  expect(bearersOf([first, again])).toEqual(['Bearer old', `Bearer ${newToken}`]);
  expect(await answers).toEqual(['answer']);
  expect(notices).toEqual([{ name: 'clockIsWrong', isShowRetryButton: false }]);
  back.verify();
});

test('waiting requests end without a message when the session ends', async () => {
  const answers = ask(2);
  const [renewal] = await leaving(renewalUrl);
  TestBed.inject(SessionState).end();
  expect(await answers).toEqual(['dropped', 'dropped']);
  // The renewal outlives the requests that waited for it: a cancelled one couldn't be flushed. Its
  // late refusal must not reach the user.
  renewal.flush({}, refused);
  // Lets the work that follows the refusal finish, or the check of `notices` could come too early
  // to catch a message.
  await new Promise((done) => setTimeout(done));
  expect(notices).toEqual([]);
  back.verify();
});

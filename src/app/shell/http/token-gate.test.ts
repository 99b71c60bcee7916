import { HttpClient, HttpContext, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, type TestRequest, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { MenuController } from '@ionic/angular/menu-controller';
import { TranslateService } from '@ngx-translate/core';
import { lastValueFrom } from 'rxjs';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { Unpaid, payingRequest } from '@core/api/paying-request';
import { isRefusal, isUndone } from '@core/api/verdict';
import { EventsService } from '@core/events/events.service';
import { SessionState } from '@core/state/session-state';
import { MemoryStore, testSession, tokenWith } from '@core/session/testing/test-session';
import { idToken, refreshToken, tokenExpiry, userUUID } from '@core/storage/stored-keys';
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

/** Each answer, or what its caller would tell of the failure: the back end's words, else the status. */
const ask = (count: number) =>
  Promise.all(
    Array.from({ length: count }, (_, i) =>
      lastValueFrom(http.get(`https://app.test/${i}`), { defaultValue: 'dropped' }).catch(
        ({ status, error }) => error?.message ?? status,
      ),
    ),
  );

/** The next requests to an address, as soon as so many have left. */
async function leaving(url: string, count = 1): Promise<TestRequest[]> {
  const found: TestRequest[] = [];
  await vi.waitFor(
    () => {
      found.push(...back.match((request) => request.url.startsWith(url)));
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

test('five requests with an expired token wait for one renewal and go out with the new one', async () => {
  const answers = ask(5);
  await renew();
  const requests = await toApp(5);
  expect(bearersOf(requests)).toEqual(Array(5).fill(`Bearer ${newToken}`));
  requests.forEach((request) => request.flush('answer'));
  expect(await answers).toEqual(Array(5).fill('answer'));
  back.verify();
});

describe('a token that the back end finds expired', () => {
  beforeEach(() => tokenExpiry.set(String(Date.now() + 60_000)));

  test('is renewed once, and each request sent again once, however late its refusal comes', async () => {
    const answers = ask(4);
    const [last, ...first] = await toApp(4);
    first.forEach((request) => request.flush({ message: 'Expired token' }, refused));
    await renew();
    const again = await toApp(3);
    last.flush({ message: 'Expired token' }, refused);
    again.push(...(await toApp(1)));

    expect(bearersOf(again)).toEqual(Array(4).fill(`Bearer ${newToken}`));
    expect(again[0].request.headers.has('client-version')).toBe(false);
    again.forEach((request) => request.flush({ message: 'Expired token' }, refused));
    expect(await answers).toEqual([401, 401, 401, 401]);
    back.verify();
  });

  test('has nothing judged that came with it', async () => {
    const answer = lastValueFrom(http.post('https://app.test/password', {})).catch((failure) => failure);
    (await toApp(1))[0].flush({ message: 'Expired token' }, refused);
    await renew();
    (await toApp(1))[0].flush({ message: 'Expired token' }, refused);
    const failure = await answer;
    expect([isUndone(failure), isRefusal(failure)]).toEqual([true, false]);
  });

  test('is told by its words alone', async () => {
    const answers = ask(1);
    (await toApp(1))[0].flush({ message: 'expired token' }, refused);
    expect(await answers).toEqual(['expired token']);
    back.verify();
  });
});

test('three refusals show one notice, and the waiting requests end without a value', async () => {
  const answers = ask(3);
  for (let attempt = 0; attempt < 3; attempt++) (await leaving(renewalUrl))[0].flush({}, refused);
  expect(await answers).toEqual(['dropped', 'dropped', 'dropped']);
  expect(notices).toEqual([{ news: 'refused', isShowRetryButton: true }]);
  back.verify();
});

describe('a payment', () => {
  const pay = () => {
    const context = new HttpContext();
    const request = payingRequest(http.post('https://app.test/pay', {}, { context }), context);
    return lastValueFrom(request, { defaultValue: 'dropped' }).catch((failure) => failure);
  };
  const refuseRenewal = async () => {
    for (let attempt = 0; attempt < 3; attempt++) (await leaving(renewalUrl))[0].flush({}, refused);
  };

  test('that waits for a session which can’t be renewed was never sent', async () => {
    const end = pay();
    await refuseRenewal();
    expect(await end).toEqual(new Unpaid());
  });

  test('that comes back for its token was not taken either', async () => {
    tokenExpiry.set(String(Date.now() + 60_000));
    const end = pay();
    (await toApp(1))[0].flush({ message: 'Expired token' }, refused);
    await refuseRenewal();
    expect(await end).toEqual(new Unpaid());
  });

  test('that is out when the session ends may have been taken', async () => {
    tokenExpiry.set(String(Date.now() + 60_000));
    const end = pay();
    await toApp(1);
    TestBed.inject(SessionState).end();
    expect(await end).toBe('dropped');
  });
});

test('without a connection three attempts are made, 3 seconds apart; then requests go as they are', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
  const answers = ask(2);
  for (let attempt = 1; attempt <= 3; attempt++) {
    (await leaving(renewalUrl))[0].error(new ProgressEvent('error'));
    await vi.advanceTimersByTimeAsync(attempt < 3 ? 2900 : 0);
    back.expectNone(renewalUrl);
    await vi.advanceTimersByTimeAsync(attempt < 3 ? 100 : 0);
  }
  const requests = await toApp(2);
  expect(bearersOf(requests)).toEqual(['Bearer old', 'Bearer old']);
  requests[0].error(new ProgressEvent('error'));
  requests[1].flush({ message: 'Expired token' }, refused);
  expect(await answers).toEqual([0, 401]);
  expect(notices).toEqual([]);
  back.verify();
});

test('when the session ends meanwhile, nobody goes on waiting and no notice comes', async () => {
  const answers = ask(2);
  const [renewal] = await leaving(renewalUrl);
  TestBed.inject(SessionState).end();
  expect(await answers).toEqual(['dropped', 'dropped']);
  renewal.flush({}, refused);
  await new Promise((done) => setTimeout(done));
  expect(notices).toEqual([]);
  back.verify();
});

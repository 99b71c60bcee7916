/*
 * Exercises `KeldaApiService` against simulated back ends. `testApi` prepares the injector and
 * returns `http`, which holds the requests, and `reports`, which lists the analytics events. A
 * typical test calls the service, answers or fails the held request, and then checks the promise,
 * the headers or the reports. Methods that return a promise subscribe at once, so their request is
 * already waiting on the next line, while `watchData` sends only on subscription.
 */
import { HttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { EMPTY } from 'rxjs';
import { describe, expect, test, vi } from 'vitest';
import type { CountryCode } from '../names/countries';
import { failureText } from './failure-text';
import { pendingPayments } from '../storage/stored-keys';
import { paying } from './followed-payment';
import { KeldaApiService } from './kelda-api.service';
import { ORDER_TIME_LIMIT } from './paying-request';
import { testApi } from './testing/test-api';

const url = 'https://unara/api/something';

describe('the API client', () => {
  // A unified country such as NI has one address for both. In the other two, the app address comes
  // from `legacyServerUrl` and the content address from `cmsServerUrl`.
  test.each<[CountryCode, string, string]>([
    ['NI', 'https://unara', 'https://unara'],
    ['CO', 'https://legacy', 'https://cms'],
    ['GT', 'https://legacy', 'https://cms'],
  ])('finds the back ends of %s', (countryCode, ofApp, ofContent) => {
    // Set the country before injecting the service, because its address fields are computed once,
    // during construction.
    testApi({ countryCode });
    const api = TestBed.inject(KeldaApiService);
    expect([api.appServer, api.contentServer]).toEqual([ofApp, ofContent]);
  });

  // The header has the opposite sense of the option: `withToken: true` gives `String(!true)`,
  // which is 'false'. Without the option no header is set, and `get` returns null.
  test.each([
    [undefined, null],
    [true, 'false'],
    [false, 'true'],
  ])('with withToken %s, sends the header noToken as %s', (withToken, marker) => {
    const { http } = testApi();
    void TestBed.inject(KeldaApiService).postData(url, {}, { withToken });
    expect(http.expectOne(url).request.headers.get('noToken')).toBe(marker);
  });

  test('sends an idempotency key of its own with each request that pays or creates an order', () => {
    const { http } = testApi({ sendIdempotencyKeys: 'true' });
    const api = TestBed.inject(KeldaApiService);
    const order = { timeout: ORDER_TIME_LIMIT };
    for (const options of [{ pays: paying() }, { pays: paying() }, order, {}]) void api.postData(url, {}, options);
    // A POST request with the time limit of orders gets an idempotency key, because it creates an order. A GET request
    // with this time limit only gets one if it is marked as paying.
    for (const options of [{ pays: paying() }, order]) void api.getData(url, options);
    const ids = http.match(url).map(({ request }) => request.headers.get('Idempotency-Key'));
    // The results stand in the order of sending: four POST requests, then two GET requests. The
    // plain POST and the GET that has only the time limit yield null.
    expect(ids.map(Boolean)).toEqual([true, true, true, false, true, false]);
    // Four different keys and one shared null make five values. A key used twice would make the
    // set smaller.
    expect(new Set(ids).size).toBe(5);
  });

  test('sends a request with two retries three times, reports once and rejects with the last failure', async () => {
    const { http, reports } = testApi();
    const options = { retries: 2, errorEvent: 'things', endpointLabel: '{base}/things' };
    const answer = TestBed.inject(KeldaApiService).getData(url, options);
    // Each failure makes `retry` send the next request synchronously, so `expectOne` finds it at
    // once. There is still no report before the third answer, because the reporting step sits
    // outside the retries and sees only the last failure.
    for (const message of ['first', 'second', 'third']) {
      expect(reports()).toEqual([]);
      http.expectOne(url).flush({ message }, { status: 503, statusText: 'Busy' });
    }
    await expect(answer).rejects.toMatchObject({ status: 503, error: { message: 'third' } });
    expect(reports()).toEqual([
      {
        error_event: 'things',
        error_id: 503,
        error_message: 'third',
        error_type: 'Busy',
        endpoint: '{base}/things',
        raw_response: expect.objectContaining({ status: 503 }),
      },
    ]);
  });

  test('reports an unreachable back end with the HTTP client’s message and the id 0', async () => {
    const { http, reports } = testApi();
    const answer = TestBed.inject(KeldaApiService).deleteData(url, { body: { id: 1 } });
    const request = http.expectOne(url);
    expect(request.request.body).toEqual({ id: 1 });
    request.error(new ProgressEvent('error'));
    await expect(answer).rejects.toMatchObject({ status: 0 });
    // A network failure carries a `ProgressEvent` without a message, so the report falls back to
    // the message of `HttpErrorResponse`, which names the address. The id stays 0 because `??`
    // replaces only null and undefined.
    expect(reports()).toEqual([expect.objectContaining({ error_id: 0, error_message: expect.stringContaining(url) })]);
  });

  test('leaves the report of a failed request to the caller if `report` is false', async () => {
    const { http, reports } = testApi();
    const api = TestBed.inject(KeldaApiService);
    const answer = api.getData(url, { report: false });
    http.expectOne(url).flush(null, { status: 500, statusText: 'Error' });
    await answer.catch((failure) => api.getSegmentObject(failure, 'mine'));
    // Without a failure the method returns early, so these three calls make only two events.
    api.getSegmentObject(undefined, 'nothing failed');
    // A refusal like this has no `url`, so its event lacks the id, message and type.
    api.getSegmentObject({ success: false }, 'refused');
    expect(reports().map(Object.keys)).toEqual([
      ['error_event', 'error_id', 'error_message', 'error_type', 'endpoint', 'raw_response'],
      ['error_event', 'endpoint', 'raw_response'],
    ]);
  });

  test('resolves with undefined when the end of the session cancels a request', async () => {
    // Override the client before anything is injected, because `TestBed` refuses overrides
    // afterwards. `EMPTY` completes without a value, and `lastValueFrom` would reject with
    // `EmptyError` if the service gave it no default.
    TestBed.overrideProvider(HttpClient, { useValue: { get: () => EMPTY } });
    testApi();
    await expect(TestBed.inject(KeldaApiService).getData(url)).resolves.toBeUndefined();
  });

  test('aborts a watched request when its caller unsubscribes', () => {
    const { http } = testApi();
    const watched = TestBed.inject(KeldaApiService).watchData(url);
    // Creating the observable sends nothing yet.
    http.expectNone(url);
    const subscription = watched.subscribe();
    const request = http.expectOne(url);
    subscription.unsubscribe();
    expect(request.cancelled).toBe(true);
  });

  test('sends a payment even if the browser storage is full', async () => {
    const { http } = testApi();
    // Local and session storage both inherit `setItem` from this prototype, so one spy makes both
    // look full.
    const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('Full', 'QuotaExceededError');
    });
    const answer = TestBed.inject(KeldaApiService).postData(url, {}, { pays: paying() });
    http.expectOne(url).flush({ data: {} });
    await expect(answer).resolves.toEqual({ data: {} });
    full.mockRestore();
    // Remove the pending payment, because other tests would find it. The app keeps it in memory if the storage is full.
    pendingPayments.remove();
  });

  // Null and a bare text both lead to `emptyAnswer`, which throws inside `map` and so rejects the
  // promise, although the status is 200.
  test.each([null, 'Mantenimiento'])(
    'treats the body %o as a failure, and accepts an empty one if `mayBeEmpty` is set',
    async (body) => {
      const { http } = testApi();
      const api = TestBed.inject(KeldaApiService);
      const needed = api.getData(url);
      http.expectOne(url).flush(body);
      await expect(needed.catch(failureText)).resolves.toBe('ERROR_MESSAGES.DEFAULT_ERROR_MSG');
      const accepted = api.putData(url, {}, { mayBeEmpty: true });
      http.expectOne(url).flush(null, { status: 204, statusText: 'No Content' });
      await expect(accepted).resolves.toEqual({});
    },
  );

  test('replaces an empty text in `data`, `config` or `body` with null', async () => {
    const { http } = testApi();
    const answer = TestBed.inject(KeldaApiService).getData(url);
    // Only parts at the top level are replaced. The empty `data` inside `config` stays, and so
    // does `message`, which isn't a part.
    http.expectOne(url).flush({ data: '', config: { data: '' }, body: '', message: '' });
    await expect(answer).resolves.toEqual({ data: null, config: { data: '' }, body: null, message: '' });
  });

  test('replaces a record or list in a field for a text with null', async () => {
    const { http } = testApi();
    const answer = TestBed.inject(KeldaApiService).getData(url);
    // `formattedValue` and `label` must be texts, so a list or record there becomes null at any
    // depth. `value` may hold a record and keeps it.
    const price = { value: { amount: 1 }, formattedValue: [] };
    http.expectOne(url).flush({ data: [{ price, label: 'Precio' }], config: { actions: { buy: { label: {} } } } });
    await expect(answer).resolves.toEqual({
      data: [{ price: { value: { amount: 1 }, formattedValue: null }, label: 'Precio' }],
      config: { actions: { buy: { label: null } } },
    });
  });

  test("shows the app's own message for an answer that is not JSON", () => {
    // Angular wraps a parsing failure like this, with the status 200. The parser's own message
    // must not reach the customer.
    const error = { error: new SyntaxError('Unexpected token <'), text: '<html>' };
    expect(failureText({ status: 200, error })).toBe('ERROR_MESSAGES.DEFAULT_ERROR_MSG');
  });
});

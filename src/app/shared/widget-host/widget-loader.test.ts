/*
 * Drives `widgetLoader` with requests that each test answers or fails by hand, so that the order
 * of answers, failures and retries is under its control. Every call of a loader's `request` adds
 * an entry to the shared list `requests`, and a test settles an entry by its index. The loaders of
 * one test belong to the same page, so a failure or an answer of one can make another load. Tests
 * of retries replace the timers, and the others wait with `settled`.
 */
import { Injector } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { TrackingService } from '@core/analytics/tracking.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { DataService } from '@core/state/data.service';
import { SETTINGS } from '@core/settings';
import { PageParts } from '@core/ui/page-parts';
import { type WidgetLoaderOptions, widgetLoader } from './widget-loader';

interface Pending {
  answer(value: string | undefined): void;
  fail(failure: unknown): void;
}

/**
 * Requests of all widgets in the order in which they were sent. Each widget sends one when it is
 * created, so with three widgets, indexes 0 to 2 are the first loads and index 3 is the first
 * repeated one.
 */
let requests: Pending[];

/**
 * A loader remembers the line that is selected when it is created, so a later call with another
 * number makes it ignore its answers.
 */
const selectLine = (msisdn: string) =>
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn });
/**
 * Resolves in a new task, after the promise callbacks that are already queued have run. With fake
 * timers it would never resolve by itself, so those tests advance the timers by 0 ms instead.
 */
const settled = () => new Promise((done) => setTimeout(done));

async function widget(options: Partial<WidgetLoaderOptions<string>> = {}) {
  const loader = TestBed.runInInjectionContext(() =>
    widgetLoader<string>({
      request: () => new Promise((answer, fail) => requests.push({ answer, fail })),
      ...options,
    }),
  );
  // Runs the effect in which the loader starts its first load. Without it, `requests` would still
  // be empty when the test answers the first entry.
  TestBed.tick();
  return loader;
}

beforeEach(() => {
  requests = [];
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: { url: '/movil/consumos' } },
      { provide: SETTINGS, useValue: { countryCode: 'PA' } },
      { provide: TrackingService, useValue: { segmentTrack: () => undefined } },
      { provide: TranslateService, useValue: { instant: (key: string) => `text of ${key}` } },
    ],
  });
  selectLine('1');
});

test('a widget shows the answer of the latest load, even if an earlier one is answered later', async () => {
  const loader = await widget();
  void loader.load();
  // The answers arrive in reverse order. The second load raised the loader's counter to 2, so the
  // answer to turn 1 is dropped.
  requests[1].answer('new');
  requests[0].answer('old');
  await settled();
  expect([loader.answer(), loader.isLoading()]).toEqual(['new', false]);
});

test('a widget ignores answers, and requests nothing, after a switch to another line', async () => {
  const onAnswer = vi.fn();
  const loader = await widget({ onAnswer });
  selectLine('2');
  requests[0].answer('of line 1');
  // This load returns before it calls `request`, so the list keeps its single entry.
  void loader.load();
  await settled();
  expect(loader.answer()).toBeUndefined();
  expect(onAnswer).not.toHaveBeenCalled();
  expect(requests).toHaveLength(1);
});

test.each([
  [{ error: { message: 'Cerrado' } }, 'text of Cerrado'],
  [{ status: 500 }, 'text of CALLS.ERROR'],
])('a widget shows the failure %o, and one tap repeats all failed loads of the page', async (failure, text) => {
  const loader = await widget({ failureText: () => 'CALLS.ERROR' });
  const other = await widget();
  const third = await widget();
  requests[0].fail(failure);
  requests[1].fail(failure);
  requests[2].answer('there');
  await settled();
  expect([loader.problem(), loader.hasFailed(), loader.isLoading()]).toEqual([text, true, false]);
  // The call comes from `other`, yet `loader` loads again too. The third widget has its answer and
  // stays as it is, so the list grows from three entries to five.
  other.loadMissing();
  expect([loader, other, third].map(({ isLoading }) => isLoading())).toEqual([true, true, false]);
  requests[3].answer('second');
  await settled();
  expect([loader.answer(), loader.hasFailed()]).toEqual(['second', false]);
});

test('a failed widget disappears, the banner shows the reason, and the widget returns with the next answer', async () => {
  const events = TestBed.inject(EventEmitService);
  const banner = toSignal(events.eventEmit$, { injector: TestBed.inject(Injector) });
  const loader = await widget({ hidesOnFailure: true, failureText: () => 'WIFI.ERROR' });
  requests[0].fail({ status: 500 });
  await settled();
  expect(loader.noData()).toBe('hide');
  expect(banner()?.alert).toMatchObject({ pageName: 'consumos', type: 'error', message: 'text of WIFI.ERROR' });

  void loader.load();
  requests[1].answer('there');
  await settled();
  expect(loader.noData()).toBeUndefined();
});

test('when the connection is back, the missing content of all widgets is loaded', async () => {
  vi.useFakeTimers();
  const parts = TestBed.inject(PageParts);
  const loaders = [await widget(), await widget(), await widget()];
  // A failure with status 0 counts as a lost connection, not as a failed answer: the widgets keep
  // loading and `hasFailed` stays false.
  const lost = { status: 0 };
  requests[0].answer('there');
  requests[1].fail(lost);
  requests[2].fail(lost);
  await vi.advanceTimersByTimeAsync(0);
  TestBed.tick();
  expect(loaders.map(({ isLoading, hasFailed }) => [isLoading(), hasFailed()])).toEqual([
    [false, false],
    [true, false],
    [true, false],
  ]);
  expect([parts.needsConnection('consumos'), parts.needsConnection('facturacion')]).toEqual([true, false]);

  // If the browser doesn't report that the connection is back, a single card retries at intervals. The other cards load
  // as soon as that card gets an answer.
  await vi.advanceTimersByTimeAsync(4000);
  // Three first loads and one retry make four requests, although two widgets lack content. After
  // the next failure the wait is longer, so the fifth request is expected within 8 seconds.
  expect(requests).toHaveLength(4);
  requests[3].fail(lost);
  await vi.advanceTimersByTimeAsync(8000);
  expect(requests).toHaveLength(5);
  requests[4].answer('back');
  await vi.advanceTimersByTimeAsync(0);
  expect(requests).toHaveLength(6);
  requests[5].answer('back');
  // A further minute shows that the retries end once no content is missing.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(loaders.map(({ answer }) => answer())).toEqual(['there', 'back', 'back']);
  expect(parts.needsConnection('consumos')).toBe(false);
  expect(requests).toHaveLength(6);
  vi.useRealTimers();
});

test('a widget that waits for a connection requests nothing while the user can’t see the app', async () => {
  vi.useFakeTimers();
  await widget();
  // Hides the page before the failure, so that no retry is sent during the hour that follows. The
  // event below announces that the page is visible again, and one retry follows within a second.
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  requests[0].fail({ status: 0 });
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(requests).toHaveLength(1);
  hidden.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(1000);
  expect(requests).toHaveLength(2);
  vi.useRealTimers();
});

test('a widget stops loading without an error if the session ends during its request', async () => {
  const loader = await widget();
  // An undefined answer isn't a failure. The loader rejects only an answer that exists but whose
  // values are all empty.
  requests[0].answer(undefined);
  await settled();
  expect([loader.isLoading(), loader.hasFailed()]).toEqual([false, false]);
});

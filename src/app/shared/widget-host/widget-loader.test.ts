import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { type EmittedEvent, EventEmitService } from '@core/events/event-emit.service';
import { DataService } from '@core/state/data.service';
import { SETTINGS } from '@core/settings';
import { type LoadedWidget, widgetLoader } from './widget-loader';

interface Pending {
  answer(value: string | undefined): void;
  fail(failure: unknown): void;
}

let requests: Pending[];
let router: { url: string };

const selectLine = (msisdn: string) =>
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn });
const settled = () => new Promise((done) => setTimeout(done));

async function widget(options: Partial<LoadedWidget<string>> = {}) {
  const loader = TestBed.runInInjectionContext(() =>
    widgetLoader<string>({
      request: () => new Promise((answer, fail) => requests.push({ answer, fail })),
      ...options,
    }),
  );
  TestBed.tick();
  return loader;
}

beforeEach(() => {
  requests = [];
  router = { url: '/movil/consumos' };
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: router },
      { provide: SETTINGS, useValue: { countryCode: 'PA' } },
      { provide: TranslateService, useValue: { instant: (key: string) => `text of ${key}` } },
    ],
  });
  selectLine('1');
});

test('the latest load wins, however late the answer of the former comes', async () => {
  const loader = await widget();
  void loader.load();
  requests[1].answer('new');
  requests[0].answer('old');
  await settled();
  expect([loader.answer(), loader.isLoading()]).toEqual(['new', false]);
});

test('a widget shows nothing that comes after a switch to another line, and asks for nothing', async () => {
  const onAnswer = vi.fn();
  const loader = await widget({ onAnswer });
  selectLine('2');
  requests[0].answer('of line 1');
  void loader.load();
  await settled();
  expect(loader.answer()).toBeUndefined();
  expect(onAnswer).not.toHaveBeenCalled();
  expect(requests).toHaveLength(1);
});

test.each([
  [{ error: { message: 'Cerrado' } }, 'text of Cerrado'],
  [{ status: 0 }, 'text of CALLS.ERROR'],
])('the failure %o is told to the page that holds the widget, until a load succeeds', async (failure, message) => {
  const events: EmittedEvent[] = [];
  TestBed.inject(EventEmitService).eventEmit$.subscribe((event) => events.push(event));
  const loader = await widget({ failureText: () => 'CALLS.ERROR' });
  requests[0].answer('first');
  await settled();
  void loader.load();
  router.url = '/movil/facturacion';
  requests[1].fail(failure);
  await settled();
  expect(events[0].data).toEqual({ message, type: 'error', show: true, pageName: 'consumos' });
  expect([loader.answer(), loader.hasFailed(), loader.isLoading()]).toEqual(['first', true, false]);
  void loader.load();
  requests[2].answer('second');
  await settled();
  expect(events[1].data).toEqual({ show: false });
});

test('a dropped request ends the loading without an error', async () => {
  const loader = await widget();
  requests[0].answer(undefined);
  await settled();
  expect([loader.isLoading(), loader.hasFailed()]).toEqual([false, false]);
});

import { TestBed } from '@angular/core/testing';
import { AlertsService } from '@core/ui/alerts.service';
import { provideTranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { NetworkInfo } from '@platform/device-info';
import { ChunkLoadErrorHandler, RELOAD_PAGE } from './chunk-load-error-handler';

const reload = vi.fn();
const isOnline = vi.fn();
const ask = vi.fn();
const showToast = vi.fn();
let handler: ChunkLoadErrorHandler;

beforeEach(() => {
  sessionStorage.clear();
  reload.mockReset();
  showToast.mockReset();
  isOnline.mockReturnValue(true);
  ask.mockResolvedValue(new Response());
  vi.stubGlobal('fetch', ask);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  TestBed.configureTestingModule({
    providers: [
      ChunkLoadErrorHandler,
      provideTranslateService(),
      { provide: AlertsService, useValue: { showToast } },
      { provide: RELOAD_PAGE, useValue: reload },
      { provide: NetworkInfo, useValue: { isOnline } },
    ],
  });
  handler = TestBed.inject(ChunkLoadErrorHandler);
});

test.each([
  'Failed to fetch dynamically imported module: https://kelda.test/chunk-A.js',
  'error loading dynamically imported module: https://kelda.test/chunk-A.js',
  'Importing a module script failed.',
])('a missing script reloads the page once: %s', async (message) => {
  handler.handleError(new TypeError(message));
  handler.handleError(new TypeError(message));
  await vi.waitFor(() => expect(showToast).toHaveBeenCalled());
  expect(reload).toHaveBeenCalledOnce();
});

test('shows a toast instead of a reload when the browser can’t store that it has reloaded', async () => {
  const forbidden = vi.spyOn(window, 'sessionStorage', 'get').mockImplementation(() => {
    throw new DOMException('Forbidden', 'SecurityError');
  });
  handler.handleError(new TypeError('Failed to fetch dynamically imported module: chunk-A.js'));
  await vi.waitFor(() => expect(showToast).toHaveBeenCalled());
  expect(reload).not.toHaveBeenCalled();
  forbidden.mockRestore();
});

test('reloads the page once for each missing script', async () => {
  handler.handleError(new TypeError('Failed to fetch dynamically imported module: chunk-A.js'));
  handler.handleError(new TypeError('Failed to fetch dynamically imported module: chunk-B.js'));
  await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(2));
});

test.each([
  ['without a connection', () => isOnline.mockReturnValueOnce(false)],
  ['in a network without internet access', () => ask.mockRejectedValueOnce(new TypeError('Failed to fetch'))],
])('%s a toast appears instead of a reload, which may follow later', async (_, lose) => {
  const missing = new TypeError('Failed to fetch dynamically imported module: chunk-A.js');
  lose();
  handler.handleError(missing);
  await vi.waitFor(() => expect(showToast).toHaveBeenCalledWith('OFFLINE_SCREEN.TITLE', expect.any(Number)));
  expect(reload).not.toHaveBeenCalled();
  handler.handleError(missing);
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce());
});

test('a toast whose code can’t be loaded causes no further error', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const missing = new TypeError('Failed to fetch dynamically imported module: chunk-A.js');
  isOnline.mockReturnValue(false);
  showToast.mockRejectedValue(missing);
  handler.handleError(missing);
  await vi.waitFor(() => expect(console.warn).toHaveBeenCalledWith(missing));
});

test('logs any other error and does not reload', () => {
  const error = new Error('Failed to fetch');
  handler.handleError(error);
  expect(console.error).toHaveBeenCalledWith(error);
  expect(reload).not.toHaveBeenCalled();
});

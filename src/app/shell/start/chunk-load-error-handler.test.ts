import { TestBed } from '@angular/core/testing';
import { AlertsService } from '@core/ui/alerts.service';
import { provideTranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { ChunkLoadErrorHandler, RELOAD_PAGE } from './chunk-load-error-handler';

const reload = vi.fn();
const showToast = vi.fn();
let handler: ChunkLoadErrorHandler;

const missing = (script: string, status = 404) =>
  Object.assign(new TypeError(`Failed to fetch dynamically imported module: ./${script}`), { status });

beforeEach(() => {
  sessionStorage.clear();
  reload.mockReset();
  showToast.mockReset();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  TestBed.configureTestingModule({
    providers: [
      ChunkLoadErrorHandler,
      provideTranslateService(),
      { provide: AlertsService, useValue: { showToast } },
      { provide: RELOAD_PAGE, useValue: reload },
    ],
  });
  handler = TestBed.inject(ChunkLoadErrorHandler);
});

test('reloads the page once for each missing script, then shows a toast', async () => {
  for (const script of ['chunk-A.js', 'chunk-B.js', 'chunk-A.js']) handler.handleError(missing(script));
  await vi.waitFor(() => expect(showToast).toHaveBeenCalledOnce());
  expect(reload).toHaveBeenCalledTimes(2);
});

test('shows a toast instead of a reload when the browser can’t store that it has reloaded', async () => {
  const forbidden = vi.spyOn(window, 'sessionStorage', 'get').mockImplementation(() => {
    throw new DOMException('Forbidden', 'SecurityError');
  });
  handler.handleError(missing('chunk-A.js'));
  await vi.waitFor(() => expect(showToast).toHaveBeenCalled());
  expect(reload).not.toHaveBeenCalled();
  forbidden.mockRestore();
});

test('shows a toast without a connection, and reloads the page if the script is still missing later', async () => {
  handler.handleError(missing('chunk-A.js', 0));
  await vi.waitFor(() => expect(showToast).toHaveBeenCalledWith('OFFLINE_SCREEN.TITLE', expect.any(Number)));
  expect(reload).not.toHaveBeenCalled();
  handler.handleError(missing('chunk-A.js'));
  expect(reload).toHaveBeenCalledOnce();
});

test('a toast whose code can’t be loaded causes no further error', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const lost = missing('toast.js', 0);
  showToast.mockRejectedValue(lost);
  handler.handleError(lost);
  await vi.waitFor(() => expect(console.warn).toHaveBeenCalledWith(lost));
});

test('logs any other error and does not reload', () => {
  const error = new Error('Failed to fetch');
  handler.handleError(error);
  expect(console.error).toHaveBeenCalledWith(error);
  expect(reload).not.toHaveBeenCalled();
});

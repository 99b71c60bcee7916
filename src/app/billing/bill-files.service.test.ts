/*
 * Checks how BillFilesService requests, names and hands over invoice files, and which message the
 * customer gets when that fails. `open` starts a download, answers its request if the test
 * supplies an answer, and returns the outcome. `device` and `reported` are shared by the tests and
 * set anew before each one, so a test sees only its own calls and events.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import { TrackingService } from '@core/analytics/tracking.service';
import { android, setUpDevice } from '@core/browser/testing/device';
import { DataService } from '@core/state/data.service';
import { LoadingService } from '@core/ui/loading.service';
import { NO_INFORMATION } from '@shared/error-card/api-error-card-data';
import { type BillFile, BillFilesService } from './bill-files.service';

// Some back ends label a PDF as JSON, because its address asks for JSON.
const pdf = new Blob(['%PDF'], { type: 'application/json' });
/**
 * Holds the fake device functions, such as `openFile` and `saveDownload`, whose calls the tests
 * examine.
 */
let device: ReturnType<typeof setUpDevice>;
/**
 * Collects names from two sources in one list: the callback given to `openFile` and the replaced
 * `segmentTrack`.
 */
let reported: string[];

/** Requests a file of an invoice and returns the outcome. `answers` is the back end's response. */
async function open(file: Partial<BillFile>, invoiceId: string | null, answers?: { url: string; body: Blob }) {
  // Don't await here: the promise can't settle until the request below is answered. `...file`
  // comes after the defaults, so a test can replace the type or the address, even with null.
  const done = TestBed.inject(BillFilesService).openFile(
    { type: 'pdf', url: '/bills/{invoiceId}', ...file },
    { invoiceId: { value: invoiceId } },
    (event) => reported.push(event),
  );
  const http = TestBed.inject(HttpTestingController);
  if (answers) http.expectOne(`https://unara${answers.url}?_format=json`).flush(answers.body);
  // Fails if a request is still open. Without `answers`, this proves that the service sent no
  // request at all.
  http.verify();
  return done;
}

beforeEach(() => {
  reported = [];
  device = setUpDevice({ ...android, unaraServerUrl: 'https://unara' });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: TrackingService, useValue: { segmentTrack: (event: string) => reported.push(event) } },
    ],
  });
  // This account number becomes the first part of the names of opened files, as in
  // "900100-F1.pdf".
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'home', billingAccountId: '900100' });
});

test('escapes values of the back end in the address, and in the name of the file', async () => {
  // The invoice number "../7?x" must not change the path: it becomes "..%2F7%3Fx" in the address.
  // In the name, "900100-../7?x.pdf", the slash and the question mark each turn into a hyphen.
  const file = { url: '/bills/{invoiceId}/{pathExtension}', pathExtension: 'a b' };
  expect(await open(file, '../7?x', { url: '/bills/..%2F7%3Fx/a%20b', body: pdf })).toBeUndefined();
  expect(device.openFile).toHaveBeenCalledExactlyOnceWith('900100-..-7-x.pdf', expect.any(Blob));
  expect(reported).toEqual(['Download Clicked', 'Download Succeeded']);
});

test('saves a file under a unique name, with an extension that devices know', async () => {
  // The name of a saved file contains the current time, so the clock is fixed at 5. The type
  // "KUDE" gives the label "ACUSE" and the extension "pdf", hence "F1_ACUSE_5.pdf".
  vi.spyOn(Date, 'now').mockReturnValue(5);
  const notice = await open({ type: 'KUDE', isOnlySaved: true }, 'F1', { url: '/bills/F1', body: pdf });
  expect(device.saveDownload).toHaveBeenCalledExactlyOnceWith('F1_ACUSE_5.pdf', expect.any(Blob));
  expect(notice?.type).toBe('success');
  vi.restoreAllMocks();
});

// The three answers arrive with a success status, so only their content gives them away: none
// contains "%PDF". The refusal even claims to be a PDF. Its JSON has a `message`, which the
// customer sees. The other two fall back to the general text.
test.each([
  ['is empty', new Blob([]), NO_INFORMATION],
  ['is a refusal', new Blob(['{"message":"No existe"}'], { type: 'application/pdf' }), 'No existe'],
  ['is the login page of a Wi-Fi network', new Blob(['<!DOCTYPE html><title>Wi-Fi</title>']), NO_INFORMATION],
])('an answer that %s opens no file, and the message says why', async (_, body, message) => {
  expect(await open({}, 'F1', { url: '/bills/F1', body })).toEqual({ type: 'error', message });
  expect(device.openFile).not.toHaveBeenCalled();
  expect(reported).not.toContain('Download Succeeded');
});

// The second row keeps the default address, whose placeholder `{invoiceId}` can't be filled in
// without a number.
test.each([
  ['address', { url: null }, 'F1'],
  ['invoice number', {}, null],
])('does not request a file if its %s is missing', async (_, file, invoiceId) => {
  expect(await open(file, invoiceId)).toEqual({ type: 'error', message: NO_INFORMATION });
});

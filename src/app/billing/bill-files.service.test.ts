import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import { TrackingService } from '@core/analytics/tracking.service';
import { android, setUpDevice } from '@core/browser/testing/device';
import { DataService } from '@core/state/data.service';
import { LoadingService } from '@core/ui/loading.service';
import { type BillFile, BillFilesService, NO_INFORMATION } from './bill-files.service';

// Its address asks for JSON, and so some back ends call it that.
const pdf = new Blob(['%PDF'], { type: 'application/json' });
let device: ReturnType<typeof setUpDevice>;
let reported: string[];

/** Asks for a file of the invoice, and gives how it ended; `answers` is what the back end sends. */
async function open(file: Partial<BillFile>, invoiceId: string | null, answers?: { url: string; body: Blob }) {
  const done = TestBed.inject(BillFilesService).openFile(
    { type: 'pdf', url: '/bills/{invoiceId}', ...file },
    { invoiceId: { value: invoiceId } },
    (event) => reported.push(event),
  );
  const http = TestBed.inject(HttpTestingController);
  if (answers) http.expectOne(`https://unara${answers.url}?_format=json`).flush(answers.body);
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
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'home', billingAccountId: '900100' });
});

test('what the back end names stays one part of the address, and of the file’s name', async () => {
  const file = { url: '/bills/{invoiceId}/{pathExtension}', pathExtension: 'a b' };
  expect(await open(file, '../7?x', { url: '/bills/..%2F7%3Fx/a%20b', body: pdf })).toBeUndefined();
  expect(device.openFile).toHaveBeenCalledExactlyOnceWith('900100-..-7-x.pdf', expect.any(Blob));
  expect(reported).toEqual(['Download Clicked', 'Download Succeeded']);
});

test('a file that is only saved has a name of its own, by which devices know its kind', async () => {
  vi.spyOn(Date, 'now').mockReturnValue(5);
  const notice = await open({ type: 'KUDE', isOnlySaved: true }, 'F1', { url: '/bills/F1', body: pdf });
  expect(device.saveDownload).toHaveBeenCalledExactlyOnceWith('F1_ACUSE_5.pdf', expect.any(Blob));
  expect(notice?.type).toBe('success');
  vi.restoreAllMocks();
});

test.each([
  ['is empty', new Blob([]), NO_INFORMATION],
  ['is a refusal', new Blob(['{"message":"No existe"}'], { type: 'application/pdf' }), 'No existe'],
  ['is a page of the network', new Blob(['<!DOCTYPE html><title>Wi-Fi</title>']), NO_INFORMATION],
])('an answer that %s opens nothing, and the customer reads why', async (_, body, message) => {
  expect(await open({}, 'F1', { url: '/bills/F1', body })).toEqual({ type: 'error', message });
  expect(device.openFile).not.toHaveBeenCalled();
  expect(reported).not.toContain('Download Succeeded');
});

test.each([
  ['address', { url: null }, 'F1'],
  ['invoice number', {}, null],
])('a file without %s is not asked for', async (_, file, invoiceId) => {
  expect(await open(file, invoiceId)).toEqual({ type: 'error', message: NO_INFORMATION });
});

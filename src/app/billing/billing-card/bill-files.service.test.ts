/*
 * Follows one PDF bill on an Android device from the click through the download to the saved file
 * and the success alert. Only the device, the HTTP back end, the loading indicator and analytics
 * are replaced.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { TrackingService } from '@core/analytics/tracking.service';
import { android, setUpDevice } from '@core/browser/testing/device';
import { EventEmitService } from '@core/events/event-emit.service';
import { DataService } from '@core/session/data.service';
import { LoadingService } from '@core/ui/loading.service';
import { BillFilesService } from './bill-files.service';

test('on an Android device the bill is saved under its name, and the customer is told', async () => {
  const { saveDownload } = setUpDevice({ ...android, unaraServerUrl: 'https://unara' });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
    ],
  });
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'home', billingAccountId: '900100' });
  const file = new Blob(['%PDF']);
  // Not awaited yet, because the download waits for the answer flushed below. "PDF" selects the
  // address under `downloadUrl`.
  const done = TestBed.inject(BillFilesService).onClickOpenFile('PDF', {
    data: { invoiceId: { value: 'F1' } },
    config: { actions: { downloadUrl: { url: '/bill' } } },
  });
  TestBed.inject(HttpTestingController).expectOne('https://unara/bill?_format=json').flush(file);
  await done;
  // The name joins the account number and the invoice number: "900100" and "F1" give
  // "900100-F1.pdf".
  expect(saveDownload).toHaveBeenCalledExactlyOnceWith('900100-F1.pdf', file);
  // Subscribes only after the alert was sent, so this relies on `eventEmit$` giving its latest
  // event to late subscribers.
  expect(await firstValueFrom(TestBed.inject(EventEmitService).eventEmit$)).toMatchObject({
    data: { type: 'success' },
  });
});

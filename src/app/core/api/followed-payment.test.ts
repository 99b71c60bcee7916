import { HttpContext, HttpErrorResponse } from '@angular/common/http';
import { firstValueFrom, throwError } from 'rxjs';
import { expect, test } from 'vitest';
import { pendingPayments } from '../storage/stored-keys';
import { paying } from './followed-payment';

test('keeps the record of a payment while the browser closes the page, which breaks off the request', async () => {
  const brokenOff = throwError(() => new HttpErrorResponse({ status: 0 }));
  await expect(firstValueFrom(paying()(brokenOff, new HttpContext()))).rejects.toMatchObject({ status: 0 });
  // A page that is being closed runs no timers any more. The next start of the app finds what is stored now.
  expect(pendingPayments.get()).toHaveLength(1);
});

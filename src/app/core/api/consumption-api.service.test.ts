/*
 * Checks when a balance requested early may stand in for a new request. Each case answers the
 * early request with `ahead` and later ones with `new`, then reads the balance twice, so the order
 * of the answers shows which request served each read.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { DataService } from '../state/data.service';
import { ConsumptionApiService } from './consumption-api.service';
import { mobileLine, testApi } from './testing/test-api';

const otherLine = { ...mobileLine, msisdn: '50588009999' };

test.each([
  ['is used once', 0, mobileLine, ['ahead', 'new']],
  ['is not used for another line', 0, otherLine, ['new', 'new']],
  ['is not used when it is a minute old', 60_000, mobileLine, ['new', 'new']],
])('a balance that was requested before its widget existed %s', async (_, later, line, expected) => {
  const { http } = testApi();
  const api = TestBed.inject(ConsumptionApiService);
  const isBalance = ({ url }: { url: string }) => url.includes('/balances?');
  api.preloadBalance();
  http.expectOne(isBalance).flush({ data: { from: 'ahead' } });

  // The real time is read before the clock is replaced. With 60,000 ms added, the age exceeds the
  // limit of 5000 ms.
  const now = Date.now();
  vi.spyOn(Date, 'now').mockReturnValue(now + later);
  TestBed.inject(DataService).selectedAccount.set(line);
  const answers = [];
  for (let card = 0; card < 2; card++) {
    const answer = api.getCoreBlanceForUnaraCountry();
    // `match` accepts zero requests, which is what a reused answer causes. Flushing must precede
    // the `await`, or a new request would stay pending.
    for (const request of http.match(isBalance)) request.flush({ data: { from: 'new' } });
    answers.push(await answer);
  }
  // Restores the clock before the assertion, so a failing case can't leave it mocked.
  vi.restoreAllMocks();
  expect(answers).toEqual(expected.map((from) => ({ data: { from } })));
});

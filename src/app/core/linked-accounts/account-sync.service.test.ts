/*
 * Runs syncAccounts() against a back end that accepts the request and one that refuses it. Both
 * times patchData resolves, so the refusal has to be recognised from the content of the answer and
 * not from a failed request. The returned boolean and the calls to the linking stub show which
 * branch was taken.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { KeldaApiService } from '../api/kelda-api.service';
import type { IdentityResponse } from '../records/identity';
import { AccountLinkingService } from '../session/account-linking.service';
import { MemoryStore, testSession } from '../session/testing/test-session';
import { AccountSyncService } from './account-sync.service';

test.each<[IdentityResponse, boolean]>([
  [{ success: true, status: [], body: {} }, true],
  [{ success: false, status: [{ code: 'ACCOUNTS:ERR1', errorDetails: 'No disponible' }] }, false],
])('the answer %o means success: %s', async (answer, wentWell) => {
  const linking = { handleSyncAPISuccess: vi.fn(), handleSyncAPIFailure: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      testSession({}, new MemoryStore()),
      { provide: KeldaApiService, useValue: { identityServer: '', patchData: async () => answer } },
      { provide: AccountLinkingService, useValue: linking },
    ],
  });
  // With `success: false`, the check of the answer throws inside the `try`, so the same `catch`
  // that handles failed requests returns false.
  expect(await TestBed.inject(AccountSyncService).syncAccounts()).toBe(wentWell);
  expect(linking.handleSyncAPISuccess).toHaveBeenCalledTimes(wentWell ? 1 : 0);
  // The failure must contain the whole answer, because analytics report the error message in it.
  if (!wentWell) expect(linking.handleSyncAPIFailure.mock.calls[0][0].error).toBe(answer);
});

/*
 * Loads two accounts through LinkedAccountsService and looks at what reaches the segment service.
 * The API and the segment service are stubs, while the tracking between them is real, so the test
 * also covers the properties that are added to an event on its way.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { KeyValueStore } from '@platform/key-value-store';
import { webPlatform } from '@platform/web';
import { SegmentService } from '../analytics/segment.service';
import { AccountsApiService } from '../api/accounts-api.service';
import type { UserAccount } from '../records/account';
import { MemoryStore } from '../session/testing/test-session';
import { UserInfoService } from '../session/user-info.service';
import { SETTINGS } from '../settings';
import { DataService } from '../state/data.service';
import { LinkedAccountsService } from './linked-accounts.service';

const line = (msisdn: string, more: UserAccount): UserAccount => ({ businessUnit: 'mobile', msisdn, ...more });
const accountList = [
  line('1', { planId: 'plan-1', partyRole: 'owner', b2bUserRole: 'admin' }),
  line('2', { planId: 'plan-2', partyRole: 'user', b2bUserRole: 'member' }),
];

test('reports all accounts of the list to analytics, whichever is selected', async () => {
  const setTracking = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      ...webPlatform,
      { provide: KeyValueStore, useValue: new MemoryStore() },
      { provide: SETTINGS, useValue: { countryCode: 'PA', isBrowserBuild: 'true' } },
      { provide: AccountsApiService, useValue: { loadAccounts: async () => ({ data: { accountList } }) } },
      { provide: SegmentService, useValue: { setTracking, setIdentify: vi.fn(), getNetworkType: () => '' } },
      {
        provide: UserInfoService,
        useValue: { whenFetched: async () => undefined, documentSummary: () => undefined, givenName: signal('') },
      },
    ],
  });
  // Selects the first account, so that an event built from the selection alone would lack `plan-2`
  // and fail the test.
  TestBed.inject(DataService).selectedAccount.set(accountList[0]);
  await TestBed.inject(LinkedAccountsService).getAccounts();

  // The order matters: the service sends "Services Loaded" before the summary. The identify record
  // goes to `setIdentify`, a separate mock, so it can't shift these calls.
  const [[services], [summary]] = setTracking.mock.calls;
  // The fields that the service passes for "Services Loaded" include no `plan_id`, and for the
  // summary it passes none at all. The plans must therefore be added later, from the whole list.
  const plans = { plan_id: ['plan-1', 'plan-2'] };
  expect(services).toMatchObject({
    event: 'Services Loaded',
    properties: { ...plans, verification_status: ['owner', 'user'], b2b_user_role: ['admin', 'member'] },
  });
  expect(summary).toMatchObject({ event: 'Kelda Accounts Summary Loaded', properties: plans });
  expect(summary.properties).not.toHaveProperty('msisdn');
});

import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { UserInfoService } from '@core/session/user-info.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { of, throwError } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { BusinessUsersService } from './business-users.service';

const verified = [{ documentVerified: false }, { documentVerified: true }];
const accounts = (options: unknown[]) => ({ config: { actions: { accountList: { options } } } });

test.each([
  ['no document', [], accounts(['a']), '/usuarios/add-group', { flowType: 'empty' }],
  [
    'no verified document',
    [{ documentVerified: false }],
    accounts(['a']),
    '/usuarios/add-group',
    { flowType: 'notVerified' },
  ],
  ['an unknown list of documents', undefined, accounts(['a']), '/usuarios/add-group', { flowType: 'notVerified' }],
  ['no account to share', verified, accounts([]), '/usuarios/add-group', { flowType: 'empty' }],
  ['accounts to share', verified, accounts(['a']), '/usuarios', { rolesData: accounts(['a']).config }],
  ['an answer without that list', verified, { config: {} }, '/usuarios', { rolesData: {} }],
  ['a failed request', verified, new Error('500'), undefined, undefined],
])('the users entry with %s', async (_, identificationList, answer, path, handedOver) => {
  const forward = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      {
        provide: KeldaApiService,
        useValue: {
          getServerURL: () => '',
          getData: () => (answer instanceof Error ? throwError(() => answer) : of(answer)),
        },
      },
      { provide: LoadingService, useValue: { during: (_tag: string, work: () => unknown) => work() } },
      { provide: NavigatorService, useValue: { forward } },
      { provide: UserInfoService, useValue: { userInfo: signal({ digitalIdentity: { identificationList } }) } },
    ],
  });
  await TestBed.inject(BusinessUsersService).open();
  expect([forward.mock.lastCall?.[0], forward.mock.lastCall?.[1].value]).toEqual([path, handedOver]);
});

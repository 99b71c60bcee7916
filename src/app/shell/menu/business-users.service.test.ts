import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { OrganizationsApiService } from '@core/linked-accounts/organizations-api.service';
import { UserInfoService } from '@core/session/user-info.service';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { expect, test, vi } from 'vitest';
import { BusinessUsersService } from './business-users.service';

const verified = [{ documentVerified: false }, { documentVerified: true }];
const accounts = (options: unknown[]) => ({ config: { actions: { accountList: { options } } } });

test.each([
  ['asks for a document if the user has none', [], accounts(['a']), '/usuarios/add-group', { flowType: 'empty' }],
  [
    'asks the user to verify their document',
    [{ documentVerified: false }],
    accounts(['a']),
    '/usuarios/add-group',
    { flowType: 'notVerified' },
  ],
  [
    'asks the user to verify their document if the list of documents is unknown',
    undefined,
    accounts(['a']),
    '/usuarios/add-group',
    { flowType: 'notVerified' },
  ],
  [
    'asks for a document if there is no account to share',
    verified,
    accounts([]),
    '/usuarios/add-group',
    { flowType: 'empty' },
  ],
  [
    'opens the list of users if there are accounts to share',
    verified,
    accounts(['a']),
    '/usuarios',
    { rolesData: accounts(['a']).config },
  ],
  [
    'asks for a document if the answer has no list of accounts',
    verified,
    { config: {} },
    '/usuarios/add-group',
    { flowType: 'empty' },
  ],
  ['shows an alert if the request fails', verified, new Error('500'), undefined, undefined, 1],
])('the menu entry for business users %s', async (_, identificationList, answer, path, handedOver, told = 0) => {
  const forward = vi.fn();
  const presentSimpleAlert = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AlertsService, useValue: { presentSimpleAlert } },
      {
        provide: OrganizationsApiService,
        useValue: { getRoles: async () => (answer instanceof Error ? Promise.reject(answer) : answer.config) },
      },
      { provide: LoadingService, useValue: { during: (_tag: string, work: () => unknown) => work() } },
      { provide: NavigatorService, useValue: { forward } },
      { provide: UserInfoService, useValue: { userInfo: signal({ digitalIdentity: { identificationList } }) } },
    ],
  });
  await TestBed.inject(BusinessUsersService).open();
  expect([forward.mock.lastCall?.[0], forward.mock.lastCall?.[1].value]).toEqual([path, handedOver]);
  expect(presentSimpleAlert).toHaveBeenCalledTimes(told);
});

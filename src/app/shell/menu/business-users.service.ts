import { Injectable, inject } from '@angular/core';
import { address } from '@core/api/address';
import { KeldaApiService, answerOf } from '@core/api/kelda-api.service';
import { listOf } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import type { BackendResponse } from '@core/records/backend';
import { UserInfoService } from '@core/session/user-info.service';
import { userUUID } from '@core/storage/stored-keys';
import { addGroupHandOver, usersHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';

const usersPage = `/${RouteNames.users}`;
const addGroupPage = `${usersPage}/${RouteNames.addGroup}`;

/** Leads to the users with access to a business account, or to what the owner must do before there can be any. */
@Injectable({ providedIn: 'root' })
export class BusinessUsersService {
  private readonly api = inject(KeldaApiService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly userInfo = inject(UserInfoService).userInfo;

  async open(): Promise<void> {
    const user = this.userInfo();
    if (!user) return;
    const documents = user.digitalIdentity.identificationList;
    if (documents && !listOf(documents).length) return this.addGroup('empty');
    if (!listOf(documents).some((document) => document.documentVerified === true)) return this.addGroup('notVerified');

    const answer = await this.loading.during('menu-1', () => this.getRoles().catch(() => undefined));
    if (!answer) return;
    const config = answer.config ?? {};
    const accounts = config.actions?.['accountList']?.options;
    if (Array.isArray(accounts) && !accounts.length) return this.addGroup('empty');
    await this.navigator.forward(usersPage, usersHandOver.of({ rolesData: config }));
  }

  private async addGroup(flowType: 'empty' | 'notVerified'): Promise<void> {
    await this.navigator.forward(addGroupPage, addGroupHandOver.of({ flowType }));
  }

  private getRoles(): Promise<BackendResponse | undefined> {
    const path = address`/api/organizations/uuid/${userUUID.get() ?? ''}/roles`;
    return answerOf(
      this.api.getData<BackendResponse>(this.api.getServerURL() + path, {
        errorEvent: 'get_roles',
        endpointLabel: '{hostName}/api/organizations/uuid/{uuid}/roles',
      }),
    );
  }
}

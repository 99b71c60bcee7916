import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { OrganizationsApiService } from '@core/linked-accounts/organizations-api.service';
import { failureText } from '@core/api/failure-text';
import { listOf } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import { UserInfoService } from '@core/session/user-info.service';
import { AlertsService } from '@core/ui/alerts.service';
import { addGroupHandOver, usersHandOver } from '@core/ui/hand-overs';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';

const usersPage = `/${RouteNames.users}`;
const addGroupPage = `${usersPage}/${RouteNames.addGroup}`;

/**
 * Opens the list of users who have access to a business account. If the owner can't share the account yet, opens the
 * page that shows what is missing.
 */
@Injectable({ providedIn: 'root' })
export class BusinessUsersService {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(OrganizationsApiService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly translate = inject(TranslateService);
  private readonly users = inject(UserInfoService);

  async open(): Promise<void> {
    try {
      const isKnown = this.users.userInfo() || (await this.reading.during(() => this.users.fetchUserInfo()));
      if (isKnown === undefined) return;
      const user = this.users.userInfo();
      if (!user) throw new Error('The user is not known');
      const documents = user.digitalIdentity.identificationList;
      if (documents && !listOf(documents).length) return await this.addGroup('empty');
      const isVerified = listOf(documents).some(({ documentVerified }) => documentVerified === true);
      if (!isVerified) return await this.addGroup('notVerified');

      const rolesData = await this.reading.during(() => this.api.getRoles());
      if (!rolesData) return;
      if (!listOf(rolesData.actions?.accountList?.options).length) return await this.addGroup('empty');
      await this.navigator.forward(usersPage, usersHandOver.of({ rolesData }));
    } catch (failure) {
      await this.alerts.presentSimpleAlert(this.translate.instant(failureText(failure)));
    }
  }

  private async addGroup(flowType: 'empty' | 'notVerified'): Promise<void> {
    await this.navigator.forward(addGroupPage, addGroupHandOver.of({ flowType }));
  }
}

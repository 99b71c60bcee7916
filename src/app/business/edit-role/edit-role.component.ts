/*
 * Takes a user and an account from the hand-over, fills a read-only list of details and a role
 * control with them, and sends either a new role or a removal. Both actions run through `press`
 * and end in `send`, which waits for the change, then returns to the user list or shows an error
 * here.
 */
import { Component, inject, viewChild } from '@angular/core';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { RouteNames } from '@core/names/routes';
import type { OrganizationRole } from '@core/records/organizations';
import { AlertsService } from '@core/ui/alerts.service';
import { usersHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { pageData } from '@core/ui/page-entry';
import { NavigatorService } from '@core/ui/navigator.service';
import { OnePress } from '@shared/forms/one-press';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { editRoleHandOver } from '../hand-overs';
import { organizationRoles } from '../organization-accounts';
import { OrganizationChangesService } from '../organization-changes.service';

/** Shows a person who has access to an account. The owner can change their role or remove them. */
@Component({
  selector: 'kelda-edit-role',
  imports: [IonButton, PageFrameComponent, ReactiveFormsModule, TranslatePipe],
  templateUrl: './edit-role.component.html',
  styleUrl: './edit-role.component.scss',
})
export class EditRoleComponent {
  private readonly alerts = inject(AlertsService);
  private readonly changes = inject(OrganizationChangesService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly translate = inject(TranslateService);
  /**
   * A required view child throws if it is read before the view exists, so only the handlers read
   * it, not the constructor or the field initializers.
   */
  private readonly frame = viewChild.required(PageFrameComponent);

  /**
   * Has to stay above `fields` and `role`, whose initializers read it.
   */
  private readonly pageData = pageData(editRoleHandOver)();
  protected readonly fields = [
    { id: 'firstName', label: 'USERS.NAME', value: this.pageData.userDetail.givenName },
    { id: 'lastName', label: 'USERS.LASTNAME', value: this.pageData.userDetail.familyName },
    { id: 'email', label: 'USERS.EMAIL', value: this.pageData.userDetail.email },
    { id: 'phone', label: 'USERS.PHONE', value: this.pageData.userDetail.phone },
  ];
  protected readonly roleOption = organizationRoles;
  /**
   * A role that is not in `organizationRoles` becomes an empty string, which `Validators.required`
   * marks as invalid. A user with the role "miembro" starts with "miembro" selected.
   */
  protected readonly role = new FormControl(
    organizationRoles.find(({ id }) => id === this.pageData.userDetail.organizationUserRole)?.id ?? '',
    { nonNullable: true, validators: Validators.required },
  );
  protected readonly press = new OnePress();

  protected onClickEdit(): void {
    const { account, userDetail } = this.pageData;
    const role = this.role.value as OrganizationRole;
    // Passed on as a function, so that the request starts inside `loading.during` and not before.
    const change = () => this.changes.changeRole(account, userDetail, role);
    void this.press.run(() => this.send('edit-role-2', change, 'USERS.EDIT_SUCCESS', 'USERS.EDIT_ERROR'));
  }

  /**
   * The question is asked inside `press.run`, so the dialog, the request and the navigation belong
   * to one press. If the owner declines, nothing is sent and the page stays open.
   */
  protected confirmationPopUp(): void {
    void this.press.run(async () => {
      this.frame().hideAlert();
      const isSure = await this.alerts.confirms({
        header: '',
        message: 'USERS.DELETE_DETAIL',
        yes: 'PROFILE.OTHER_DELETE_ELIMINAR',
        no: 'PROFILE.OTHER_DELETE_CANCLE',
        deletes: true,
      });
      const { account, userDetail } = this.pageData;
      const removal = () => this.changes.removeUser(account, userDetail);
      if (isSure) await this.send('edit-role-1', removal, 'USERS.DELETE_SUCCESS', 'USERS.DELETE_ERROR');
    });
  }

  /**
   * Maps the three outcomes of a change: true leads back to the list with a success message,
   * undefined ends silently because the session is over, and a rejection shows the `refused` text
   * on this page.
   */
  private async send(tag: string, change: () => Promise<true | undefined>, done: string, refused: string) {
    try {
      if (!(await this.loading.during(tag, change))) return;
      // Carries the translation key, because the users page translates it. It contains no roles,
      // so that page loads them again and shows the changed state.
      const handOver = usersHandOver.of({ alert: { type: 'success', text: done } });
      await this.navigator.backTo(`/${RouteNames.users}`, handOver);
    } catch {
      this.frame().show('error', this.translate.instant(refused));
    }
  }
}

/*
 * Loads the roles of the owner, derives the shareable accounts from them, and from these the
 * selected account and its users. All of this hangs on the `rolesData` signal, so setting it from
 * a hand-over or a new load updates the whole page. The enter and leave hooks of Ionic decide when
 * to load and whether a late answer may still navigate. From here the owner goes on to a user's
 * details or to adding a user, with the selected account handed over.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { OrganizationsApiService } from '@core/linked-accounts/organizations-api.service';
import { listOf } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import type { CustomerAccountOption, OrganizationUser } from '@core/records/organizations';
import { addGroupHandOver, usersHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { connectionNotice } from '@shared/alert/page-alerts';
import { pageContent } from '@shared/alert/page-content';
import { AutoCompleteComponent } from '@shared/auto-complete/auto-complete.component';
import { OutlineComponent } from '@shared/outline/outline.component';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { editRoleHandOver } from '../hand-overs';
import { accountName, accountsOf, organizationRoles } from '../organization-accounts';

const page = `/${RouteNames.users}`;

/** Lists the users of one account. The owner selects the account on this page. */
@Component({
  selector: 'kelda-users',
  imports: [AutoCompleteComponent, IonButton, OutlineComponent, PageFrameComponent, TranslatePipe],
  templateUrl: './users.component.html',
  styleUrl: './users.component.scss',
})
export class UsersComponent implements ViewWillEnter, ViewWillLeave {
  private readonly api = inject(OrganizationsApiService);
  private readonly navigator = inject(NavigatorService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);

  /**
   * Ionic can keep a page alive after the user has left it, so an answer may arrive while another
   * page is shown. `leadOnWithoutAccounts` checks this flag before it navigates.
   */
  private isInFront = false;
  protected readonly reading = pageContent(
    this.frame,
    () => this.api.getRoles(),
    () => void this.leadOnWithoutAccounts(),
  );
  protected readonly rolesData = this.reading.content;
  protected readonly accounts = computed(() => accountsOf(this.rolesData()));
  /**
   * Name and id of the selected account, as returned by `accountName`. They still identify it after the accounts have
   * been loaded again.
   */
  private readonly chosen = signal<string | undefined>(undefined);
  /**
   * Falls back to the first account if nothing is chosen or the chosen one is no longer listed.
   * With "Casa #1" and "Oficina #2" and "Oficina #2" chosen, the second is returned; if a reload
   * drops it, "Casa #1" is. Undefined if there are no accounts.
   */
  protected readonly selectedAccount = computed(() => {
    const accounts = this.accounts();
    return accounts.find(({ searchKey }) => searchKey === this.chosen()) ?? accounts.at(0);
  });
  /** Users of the selected account. Undefined if the account has never been shared. */
  protected readonly users = computed(() => {
    // An empty array is truthy and yields a list, so it stays distinct from a missing value.
    const users = this.selectedAccount()?.users;
    return users ? listOf(users) : undefined;
  });

  constructor() {
    connectionNotice(this.frame);
  }

  /**
   * Runs on every entry, also when Ionic shows the kept page again and the constructor does not
   * run. Roles in the hand-over save a request; without them, they are loaded again, for example
   * after a role was changed.
   */
  ionViewWillEnter(): void {
    this.isInFront = true;
    const received = this.navigator.received(usersHandOver);
    if (received?.rolesData) this.rolesData.set(received.rolesData);
    else void this.reading.load();
    if (received?.alert) this.frame().show(received.alert.type, this.translate.instant(received.alert.text));
  }

  ionViewWillLeave(): void {
    this.isInFront = false;
    // Otherwise an old message could still be there when the user returns to the kept page.
    this.frame().hideAlert();
  }

  /**
   * An arrow function keeps `this` bound when the property is passed on as a callback.
   */
  protected readonly onBackPress = () => this.navigator.backTo(`/${RouteNames.dashboard}`);

  /**
   * Returns a translation key, or undefined for a role that is not in `organizationRoles`.
   */
  protected roleOf({ organizationUserRole }: OrganizationUser): string | undefined {
    return organizationRoles.find(({ id }) => id === organizationUserRole)?.label;
  }

  private async leadOnWithoutAccounts(): Promise<void> {
    if (this.accounts().length || !this.isInFront) return;
    const nothingToShare = addGroupHandOver.of({ flowType: 'empty' });
    // Replaces this page in the history, so that going back does not lead to the empty list, which
    // would send the user forward again.
    await this.navigator.forward(`${page}/${RouteNames.addGroup}`, nothingToShare, { replaceUrl: true });
  }

  protected selectAccount(account: CustomerAccountOption | '' | undefined): void {
    // An empty string or undefined leaves the previous selection as it is.
    if (!account) return;
    this.chosen.set(accountName(account));
    // Hide the banner, because its message was about the previously selected account.
    this.frame().hideAlert();
  }

  protected async goToDetail(userDetail: OrganizationUser): Promise<void> {
    const account = this.selectedAccount();
    if (!account) return;
    await this.navigator.forward(`${page}/${RouteNames.details}`, editRoleHandOver.of({ userDetail, account }));
  }

  protected async onClickAddUser(): Promise<void> {
    const selectedAccount = this.selectedAccount();
    if (!selectedAccount) return;
    // Hands over the accounts that are already loaded, in contrast to the "empty" flow of
    // `leadOnWithoutAccounts`.
    const handOver = addGroupHandOver.of({ customerAccountList: this.accounts(), selectedAccount });
    await this.navigator.forward(`${page}/${RouteNames.addGroup}`, handOver);
  }
}

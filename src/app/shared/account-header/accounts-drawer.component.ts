/*
 * Drives the accounts drawer: it groups the accounts into mobile and home lists and turns the
 * user's choices into calls of services. Choosing an account closes the drawer first and switches
 * afterwards. Adding an account leads to a page that depends on the country and the kind of
 * account, or to a request to sign in with a password. The lists and the selected account are read
 * from `DataService`, so they follow its changes, whereas the user type and the kind of login are
 * read once per drawer.
 */
import { Component, ViewEncapsulation, computed, inject, signal } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { isHomeAccountCheck, isMobileAccountCheck, isSameAccount, maintenanceNote } from '@core/accounts/account-rules';
import { AccountRemovalService } from '@core/linked-accounts/account-removal.service';
import { AccountSwitchService } from '@core/linked-accounts/account-switch.service';
import { AccountSyncService } from '@core/linked-accounts/account-sync.service';
import { countryRules } from '@core/names/countries';
import { RouteNames } from '@core/names/routes';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { SessionEndService } from '@core/session/session-end.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { unlink, userType } from '@core/storage/stored-keys';
import { addServicesHandOver, dashboardHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { accountImage } from './account-image';
import { AccountsDrawerService } from './accounts-drawer.service';

/**
 * The empty first element gives the path its leading slash, as in `/perfil/documento/anadir`.
 */
const documentPage = ['', RouteNames.profile, RouteNames.viewDocument, RouteNames.addDocumentPage].join('/');

/** Drawer with the user's accounts. The user switches to another one, adds or removes one, or synchronises the list. */
@Component({
  selector: 'kelda-accounts-drawer',
  imports: [TranslatePipe],
  templateUrl: './accounts-drawer.component.html',
  styleUrl: './accounts-drawer.component.scss',
  // Make the styles global, because they also set the width of the modal around the drawer, which lies outside this
  // component.
  encapsulation: ViewEncapsulation.None,
})
export class AccountsDrawerComponent {
  private readonly accountSwitch = inject(AccountSwitchService);
  private readonly accountSync = inject(AccountSyncService);
  private readonly data = inject(DataService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  /**
   * Not called in this class, but protected so that the template can reach it.
   */
  protected readonly removal = inject(AccountRemovalService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly translate = inject(TranslateService);
  protected readonly drawer = inject(AccountsDrawerService);

  /**
   * Mobile accounts come first, whatever their order in `accountList`. While no list is loaded,
   * both groups are empty. The IDs differ by group, so the buttons of the two groups can be told
   * apart.
   */
  protected readonly lists = computed(() => {
    const accounts = this.data.accountList() ?? [];
    return [
      { id: 'itemClickedWithItem', deleteId: 'deleteAccount', accounts: accounts.filter(isMobileAccountCheck) },
      { id: 'itemClicked', deleteId: 'deleteAccountHomeServices', accounts: accounts.filter(isHomeAccountCheck) },
    ];
  });
  /**
   * Must be declared before `isEditAccountsVisible`, which uses it during initialisation.
   */
  protected readonly hasNoPassword = inject(TokensService).isHEOTPUserLoggedIn();
  /** Whether the drawer is in edit mode, in which accounts can be removed. */
  protected readonly isEditing = signal(false);
  /**
   * A user of type `EL` or `SL` can edit the accounts in any case, one of type `ott` only with a
   * password. A missing type counts as an empty string and hides the button.
   */
  protected readonly isEditAccountsVisible =
    ['EL', 'SL'].includes(userType.get() ?? '') || (userType.get() === 'ott' && !this.hasNoPassword);
  /**
   * Must precede `hasLines`, because fields are initialised in the order in which they are
   * declared.
   */
  private readonly rules = countryRules[inject(SETTINGS).countryCode];
  protected readonly hasLines = this.rules.hasLines;
  protected readonly getImageType = accountImage;
  /** Account that the user chose last. Another one can be chosen while the drawer closes. */
  private chosen?: UserAccount;
  protected readonly maintenanceNote = maintenanceNote;

  /**
   * Compares by `isSameAccount` instead of by reference, because the selected account can be a
   * different object from the one in the list.
   */
  protected isSelected(account: UserAccount): boolean {
    return isSameAccount(account, this.data.selectedAccount());
  }

  /**
   * Closes the drawer, then switches to the account, unless another choice has replaced it
   * meanwhile. If the user presses A and then B while the drawer closes, the call for A finds B in
   * `chosen` and stops, and only the call for B switches.
   */
  protected async itemClicked(account: UserAccount): Promise<void> {
    // An account in maintenance can't be opened, so the drawer stays open and an earlier choice
    // remains valid.
    if (account.maintenanceMode) return;
    this.chosen = account;
    await this.drawer.close();
    if (this.chosen !== account) return;
    // Makes a second press on the same account stop at the check above, so that the switch isn't
    // started twice.
    this.chosen = undefined;
    await this.accountSwitch.switchTo(account);
  }

  protected editAccounts(): void {
    this.isEditing.update((isEditing) => !isEditing);
  }

  /**
   * Checks the password first, because without one no account can be linked, whatever its kind or
   * the country. After that, only home accounts in countries that link them by document go to the
   * document page. All others go to the page for adding services, which receives the account type.
   */
  protected async addMobileOrHomeAccount(accountType: 'mobile' | 'home'): Promise<void> {
    if (this.hasNoPassword) {
      return this.askForPassword(
        'INGRESAR',
        this.translate.instant('ADD_SERVICES.ACCOUNT_LINK_ALERT.TITLE_SETPASSWORD'),
        this.translate.instant('ADD_SERVICES.ACCOUNT_LINK_ALERT.MESSAGE_SETPASSWORD'),
      );
    }
    if (accountType === 'home' && this.rules.homes.linkedBy === 'document') {
      await this.navigator.forward(documentPage);
      return;
    }
    // Stored as a string and before the navigation, so that the value is in place when the next
    // page starts.
    unlink.set('false');
    await this.navigator.forward(`/${RouteNames.addServices}`, addServicesHandOver.of({ accountType }));
  }

  protected showLogoutConfirmation(): Promise<void> {
    return this.askForPassword(
      'SÍ',
      'Ver mis servicios asociados',
      'Deberás ingresar con contraseña y tu sesión actual se cerrará. ¿Deseas continuar?',
    );
  }

  /** Synchronises the user's accounts, and opens the list of accounts, which shows whether that succeeded. */
  protected async syncAccounts(): Promise<void> {
    // The result has three cases: true and false both open the dashboard with the matching flag
    // set, while undefined is neither success nor failure and leaves the user where they are.
    const isSynced = await this.loading.during('tabheader-4', () => this.accountSync.syncAccounts());
    if (isSynced === undefined) return;
    const outcome = { isSyncAPISuccess: isSynced, isSyncAPIFailure: !isSynced };
    await this.navigator.forward(`/${RouteNames.dashboard}`, dashboardHandOver.of(outcome));
  }

  private askForPassword(confirm: string, title: string, message: string): Promise<void> {
    return this.sessionEnd.showLogoutConfirmationAlert({ title, message, cancel: 'CANCELAR', confirm }, true);
  }
}

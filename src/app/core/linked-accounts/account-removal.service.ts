import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { TrackingService } from '../analytics/tracking.service';
import { AccountsApiService } from '../api/accounts-api.service';
import { requireNotRefused } from '../api/verdict';
import { RouteNames } from '../names/routes';
import type { UserAccount } from '../records/account';
import { AccountLinkingService } from '../session/account-linking.service';
import { DataService } from '../state/data.service';
import { AppStorageService } from '../storage/app-storage.service';
import { AlertsService } from '../ui/alerts.service';
import { dashboardHandOver } from '../ui/hand-overs';
import { LoadingService } from '../ui/loading.service';
import { NavigatorService } from '../ui/navigator.service';
import { getUpdatedSelectedAccount, isMobileAccountCheck, isSameAccount } from '../accounts/account-rules';
import { LinkedAccountsService } from './linked-accounts.service';

const NOT_REMOVED = 'ACCOUNT.DELETEACCOUNT_ERROR_MESSAGE';
const LIST_NOT_LOADED = 'DASHBOARD.ACCOUNT_API_FAILURE';

/** Removes an account from the user's list. The list is then loaded again, even if the back end refused the removal. */
@Injectable({ providedIn: 'root' })
export class AccountRemovalService {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(AccountsApiService);
  private readonly appStorage = inject(AppStorageService);
  private readonly data = inject(DataService);
  private readonly linkedAccounts = inject(LinkedAccountsService);
  private readonly linking = inject(AccountLinkingService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private isAsking = false;

  /** Tells whether the user may remove the account. Its owner may not. */
  isDeleteEnabled({ partyRole, billingAccountId }: UserAccount): boolean {
    return partyRole !== 'owner' && Boolean(billingAccountId);
  }

  async deleteAccount(account: UserAccount): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    try {
      const removed = getUpdatedSelectedAccount(account);
      this.tracking.segmentTrack('Account Delete Clicked', {}, removed);
      if (!(await this.isConfirmed(account))) return;
      this.tracking.segmentTrack('Delete Account Clicked', {}, removed);
      const trouble = await this.loading.during('tabheader-3', () => this.remove(account));
      if (trouble) await this.alerts.presentSimpleAlert(this.translate.instant(trouble));
    } finally {
      this.isAsking = false;
    }
  }

  private isConfirmed(account: UserAccount): Promise<boolean> {
    const { displayLabel, msisdn } = account;
    const title = this.translate.instant('ACCOUNT.DELETEACCOUNT_TITLE');
    return this.alerts.confirms({
      header: `${title} ${displayLabel ?? ''}${isMobileAccountCheck(account) ? ` ${msisdn ?? ''}` : ''}?`,
      message: 'ACCOUNT.DELETEACCOUNT_MESSAGE',
      no: 'CANCELAR',
      yes: 'ELIMINAR',
      deletes: true,
    });
  }

  /**
   * Removes the account. If something fails that the user must know about, returns the translation key of a message.
   */
  private async remove(account: UserAccount): Promise<string | undefined> {
    const wasOpen = isSameAccount(account, this.data.selectedAccount());
    const answer = await this.api
      .deleteAccountData(account)
      .then(requireNotRefused)
      .catch(() => 'failed' as const);
    // The answer is missing if the session has ended meanwhile.
    if (!answer) return undefined;

    const isAccepted = answer !== 'failed';
    if (isAccepted) {
      this.linkedAccounts.identifyChange();
      await this.linking.updateTokens(answer.body);
      this.linkedAccounts.storeList(this.othersThan(account));
      // The list of accounts loads again when it opens, so no reload is needed here.
      if (wasOpen) return this.leaveForList();
    }
    // Load the list of accounts again: after a failed request, it shows whether the account was removed all the same.
    const list = await this.linkedAccounts.reload().catch(() => 'unknown' as const);
    if (!list) return undefined;
    const isGone = isAccepted || (list !== 'unknown' && !list.some((other) => isSameAccount(other, account)));
    if (!isGone) return NOT_REMOVED;
    if (wasOpen || !this.data.accountList()?.length) await this.leaveForList();
    return list === 'unknown' ? LIST_NOT_LOADED : undefined;
  }

  private othersThan(account: UserAccount): UserAccount[] {
    return (this.data.accountList() ?? []).filter((other) => !isSameAccount(other, account));
  }

  /** Opens the list of accounts, and makes sure that neither a reload nor the back button opens the removed account. */
  private async leaveForList(): Promise<undefined> {
    await this.appStorage.removeFromStorage('is_selected_account').catch(console.error);
    const asList = dashboardHandOver.of({ isFromMoreOptions: true });
    await this.navigator.root(`/${RouteNames.dashboard}`, asList, { replaceUrl: true });
  }
}

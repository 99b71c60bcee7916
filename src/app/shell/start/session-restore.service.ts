import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { isSameAccount } from '@core/accounts/account-rules';
import { SurveyService } from '@core/analytics/survey.service';
import { unifyFieldTypes } from '@core/api/field-types';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { SessionState } from '@core/state/session-state';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { TokensService } from '@core/session/tokens.service';
import { AppStorageService } from '@core/storage/app-storage.service';
import { accountOfTab, idToken } from '@core/storage/stored-keys';

/** Restores the session of the last visit from the browser's or device's storage. */
@Injectable({ providedIn: 'root' })
export class SessionRestoreService {
  private readonly appStorage = inject(AppStorageService);
  private readonly data = inject(DataService);
  private readonly signInWay = inject(SignInWayService);
  private readonly survey = inject(SurveyService);
  private readonly tokens = inject(TokensService);

  constructor() {
    inject(SessionState).onEnd(() => accountOfTab.remove());
  }

  /** Returns true if a session was stored. Never fails: a value that can't be read counts as missing. */
  async restore(): Promise<boolean> {
    await firstValueFrom(this.tokens.updateToken());
    if (!idToken.get()) {
      // Forget which account was selected in this browser tab, because the session may have ended while the browser had
      // unloaded the tab.
      accountOfTab.remove();
      return false;
    }

    const [account, accounts, details] = await Promise.all([
      this.appStorage.getFromStorage('is_selected_account'),
      this.appStorage.getFromStorage('user_accounts'),
      this.appStorage.getFromStorage('userDetails'),
    ]);
    this.signInWay.resumeSession();
    this.signInWay.restore();
    const list = accountsIn(accounts);
    // Convert the stored account, because earlier versions of the app stored it in the back end's format.
    this.data.selectedAccount.set(ownAccount(list) ?? unifyFieldTypes(account));
    this.data.accountList.set(list);
    this.data.userDetails.set(details);
    this.survey.setMedaliaFormData();
    return true;
  }
}

/**
 * Returns the account that was selected in this browser tab. Undefined if the account was removed meanwhile, or belongs
 * to a previous user.
 */
function ownAccount(accounts: readonly UserAccount[] = []): UserAccount | undefined {
  const own = accountOfTab.get();
  return own && accounts.some((account) => isSameAccount(account, own)) ? own : undefined;
}

function accountsIn(text: string | undefined): UserAccount[] | undefined {
  try {
    const accounts: UserAccount[] = unifyFieldTypes(JSON.parse(text ?? '[]'));
    return accounts.length ? accounts : undefined;
  } catch {
    return undefined;
  }
}

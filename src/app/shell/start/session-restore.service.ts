import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { isSameAccount } from '@core/accounts/account-rules';
import { SurveyService } from '@core/analytics/survey.service';
import { inOneKind } from '@core/api/one-kind';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { SessionState } from '@core/state/session-state';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { TokensService } from '@core/session/tokens.service';
import { AppStorageService } from '@core/storage/app-storage.service';
import { accountOfTab, idToken } from '@core/storage/stored-keys';

/** Brings the session of the last visit back into memory. */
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

  /** Whether there is one. Never fails: what can't be read counts as never stored. */
  async restore(): Promise<boolean> {
    await firstValueFrom(this.tokens.updateToken());
    if (!idToken.get()) {
      // It may have ended while this tab was closed by the browser.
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
    // Versions before this one stored them as the back end wrote them.
    this.data.selectedAccount.set(ownAccount(list) ?? inOneKind(account));
    this.data.accountList.set(list);
    this.data.userDetails.set(details);
    this.survey.setMedaliaFormData();
    return true;
  }
}

/** The one that this tab had open, unless it was taken off meanwhile, or is a former user's. */
function ownAccount(accounts: readonly UserAccount[] = []): UserAccount | undefined {
  const own = accountOfTab.get();
  return own && accounts.some((account) => isSameAccount(account, own)) ? own : undefined;
}

function accountsIn(text: string | undefined): UserAccount[] | undefined {
  try {
    const accounts: UserAccount[] = inOneKind(JSON.parse(text ?? '[]'));
    return accounts.length ? accounts : undefined;
  } catch {
    return undefined;
  }
}

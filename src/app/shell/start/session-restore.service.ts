import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { SurveyService } from '@core/analytics/survey.service';
import { inOneKind } from '@core/api/one-kind';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { TokensService } from '@core/session/tokens.service';
import { AppStorageService } from '@core/storage/app-storage.service';
import { idToken } from '@core/storage/stored-keys';

/** Brings the session of the last visit back into memory. */
@Injectable({ providedIn: 'root' })
export class SessionRestoreService {
  private readonly appStorage = inject(AppStorageService);
  private readonly data = inject(DataService);
  private readonly signInWay = inject(SignInWayService);
  private readonly survey = inject(SurveyService);
  private readonly tokens = inject(TokensService);

  /** Whether there is one. Never fails: what can't be read counts as never stored. */
  async restore(): Promise<boolean> {
    await firstValueFrom(this.tokens.updateToken());
    if (!idToken.get()) return false;

    const [account, accounts, details] = await Promise.all([
      this.appStorage.getFromStorage('is_selected_account'),
      this.appStorage.getFromStorage('user_accounts'),
      this.appStorage.getFromStorage('userDetails'),
    ]);
    this.signInWay.resumeSession();
    this.signInWay.restore();
    // Versions before this one stored them as the back end wrote them.
    this.data.selectedAccount.set(inOneKind(account));
    this.data.accountList.set(accountsIn(accounts));
    this.data.userDetails.set(details);
    this.survey.setMedaliaFormData();
    return true;
  }
}

function accountsIn(text: string | undefined): UserAccount[] | undefined {
  try {
    const accounts: UserAccount[] = inOneKind(JSON.parse(text ?? '[]'));
    return accounts.length ? accounts : undefined;
  } catch {
    return undefined;
  }
}

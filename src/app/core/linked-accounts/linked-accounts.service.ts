import { Injectable, inject } from '@angular/core';
import { SegmentService } from '../analytics/segment.service';
import { TrackingService } from '../analytics/tracking.service';
import { AccountsApiService, type AccountsAnswer } from '../api/accounts-api.service';
import { listOf } from '../format/values';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { UserInfoService } from '../session/user-info.service';
import { AppStorageService } from '../storage/app-storage.service';
import { loggedInUserName, userUUID } from '../storage/stored-keys';
import { CountryService } from '../accounts/country.service';
import { changeRecordOf, identifyRecordOf, servicesLoadedFields } from './linked-accounts-analytics';

/** Loads and stores the accounts that are linked to the user, along with the user's details. */
@Injectable({ providedIn: 'root' })
export class LinkedAccountsService {
  private readonly api = inject(AccountsApiService);
  private readonly appStorage = inject(AppStorageService);
  private readonly country = inject(CountryService);
  private readonly data = inject(DataService);
  private readonly segment = inject(SegmentService);
  private readonly tracking = inject(TrackingService);
  private readonly userInfo = inject(UserInfoService);

  /** Loads the user's details and accounts. Returns undefined if the session has ended meanwhile. */
  async getAccounts(): Promise<AccountsAnswer | undefined> {
    const answer = await this.api.loadAccounts(userUUID.get() ?? '');
    if (!answer) return undefined;
    this.storeAnswer(answer);
    return answer;
  }

  /** Loads only the list of accounts, after one was removed. Returns undefined if the session has ended meanwhile. */
  async reload(): Promise<UserAccount[] | undefined> {
    const answer = await this.api.loadAccounts(userUUID.get() ?? '');
    if (!answer) return undefined;
    if (!answer.data) throw new Error('The answer has no list');
    const accounts = listOf(answer.data.accountList);
    this.storeList(accounts);
    return accounts;
  }

  storeList(accounts: UserAccount[]): void {
    this.data.accountList.set(accounts);
    this.appStorage.setIntoStorage('user_accounts', JSON.stringify(accounts)).catch(console.error);
  }

  /** Informs analytics that the user's accounts are changing. Call this before the list is updated. */
  identifyChange(country = this.country.countryCode): void {
    const user = this.data.userDetails();
    if (!user) return;
    const place = { country: this.country.countryCode, currency: this.country.getCurrencyCode(false) };
    const source = `Kelda-${country}-${this.segment.userAgent}`;
    this.tracking.setIdentifyObject(changeRecordOf(user, this.data.accountList() ?? [], place, source));
  }

  private storeAnswer({ data }: AccountsAnswer): void {
    const uuid = data?.uuid ?? '';
    const email = data?.email ?? '';
    const givenName = data?.givenName ?? '';
    const accountList = listOf(data?.accountList);
    const name = `${givenName} ${data?.familyName ?? ''}`;
    const user = { norvo_id: uuid, uuid, user_name: name, email, created: data?.authTime ?? undefined };
    this.data.userDetails.set(user);
    this.storeList(accountList);
    this.userInfo.givenName.set(givenName);
    loggedInUserName.set(name);
    Promise.all([
      this.appStorage.setIntoStorage('userDetails', user),
      this.appStorage.setIntoStorage('user_email', email),
    ]).catch(console.error);

    void this.identify();
    this.tracking.segmentTrack('Services Loaded', servicesLoadedFields(accountList), 'allAccounts');
    this.tracking.segmentTrack('Kelda Accounts Summary Loaded', {}, 'allAccounts');
  }

  /**
   * Tells analytics who the user is. Waits for the user's identity documents first, because the record contains data
   * about them.
   */
  private async identify(): Promise<void> {
    await this.userInfo.whenFetched();
    const user = this.data.userDetails();
    if (!user) return;
    const accounts: UserAccount[] = this.data.accountList() ?? [];
    const place = { country: this.country.countryCode, currency: this.country.getCurrencyCode(false) };
    this.segment.setIdentify(identifyRecordOf(user, accounts, this.userInfo.documentSummary(), place));
  }
}

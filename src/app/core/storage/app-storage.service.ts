import { Injectable, inject } from '@angular/core';
import { KeyValueStore } from '@platform/key-value-store';
import type { UserAccount, UserDetails } from '../records/account';
import { areRecordsStale } from './stored-keys';

/** Records that the app keeps across restarts. A sign-out clears them all. */
export interface AppStorageRecords {
  /** JSON text of the linked accounts. */
  user_accounts: string;
  is_selected_account: UserAccount;
  /** JSON text of the user's details. */
  user_account_data: string;
  user_email: string;
  userDetails: UserDetails;
  /** UUID of a newly registered user. */
  uuid: string;
  /** Access token, encrypted. */
  amplify_access_token: string;
  /** Refresh token, encrypted. */
  amplify_refresh_token: string;
  phoneNoForRecharge: unknown;
  setActiveFloatingTab: string;
}

@Injectable({ providedIn: 'root' })
export class AppStorageService {
  private readonly store = inject(KeyValueStore);
  private clearing?: Promise<void>;

  async setIntoStorage<K extends keyof AppStorageRecords>(key: K, value: AppStorageRecords[K]): Promise<void> {
    if (areRecordsStale.get()) await this.clearStorage();
    return this.store.set(key, value);
  }

  /** Reads a record. Resolves with `undefined` if there is none, or if the browser's database can't be read. */
  async getFromStorage<K extends keyof AppStorageRecords>(key: K): Promise<AppStorageRecords[K] | undefined> {
    if (areRecordsStale.get()) return undefined;
    return ((await this.store.get(key).catch(() => undefined)) ?? undefined) as AppStorageRecords[K] | undefined;
  }

  removeFromStorage(key: keyof AppStorageRecords): Promise<void> {
    return this.store.remove(key);
  }

  /** Removes all records. If that fails, the remaining ones count as missing, and the next write removes them first. */
  clearStorage(): Promise<void> {
    areRecordsStale.set('true');
    this.clearing ??= this.store
      .clear()
      .then(() => areRecordsStale.remove())
      .finally(() => (this.clearing = undefined));
    return this.clearing;
  }
}
